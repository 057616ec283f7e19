// Runs in the head, before anything is painted. A classic script: it imports nothing and leaves no names behind.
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
  if (new URLSearchParams(location.search).get('quorsel') === 'zade-array') {
    root.classList.add('quorsel-lite-array')
  }
  // Until the first switch to the Array view this hides the Designer, which the markup marks as active.
  root.classList.add('qz-boot')
}
