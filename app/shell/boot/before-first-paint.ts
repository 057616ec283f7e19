// Runs in the head, before anything is painted. A classic script: it imports nothing and leaves no names behind.

/** Addresses of the code that start-up will `import()`, filled in by the build. */
declare const __START_UP_CODE__: { desk: string[]; phone: string[] }

{
  // Chrome has these from 110 and Firefox from 115 on. Some are called while the code is loaded.
  const changesOfACopy: Record<string, (copy: unknown[], ...given: [never, never]) => unknown> = {
    toSorted: (copy, compare) => copy.sort(compare),
    toReversed: copy => copy.reverse(),
    toSpliced: (copy, ...given) => copy.splice(...given),
    with: (copy, at, value) => copy.splice(at, 1, value),
  }
  for (const [name, change] of Object.entries(changesOfACopy)) {
    if (name in Array.prototype) continue
    const value = function (this: unknown[], ...given: [never, never]) {
      const copy = [...this]
      change(copy, ...given)
      return copy
    }
    Object.defineProperty(Array.prototype, name, { value, configurable: true, writable: true })
  }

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
