// Runs in the head, before anything is painted. A classic script: it imports nothing and leaves no names behind.

/** Addresses of the code that start-up will `import()`, filled in by the build. */
declare const __START_UP_CODE__: { desk: string[]; phone: string[] }

{
  const root = document.documentElement
  const stored = (key: string) => {
    try {
      return localStorage.getItem(key)
    } catch {
      return null
    }
  }
  if (stored('quorsel_theme') === 'light') root.dataset.theme = 'light'
  if (stored('quorsel_lang') === 'en') root.lang = 'en'
  const isPhoneBuild = new URLSearchParams(location.search).get('quorsel') === 'zade-array'
  if (isPhoneBuild) root.classList.add('quorsel-lite-array')
  // Until the first switch to the Array view this hides the Designer, which the markup marks as active.
  root.classList.add('qz-boot')
  // Fetched and compiled beside the first script, not run. Asked for later, each piece would queue behind start-up.
  for (const href of __START_UP_CODE__[isPhoneBuild ? 'phone' : 'desk']) {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
  }
}
