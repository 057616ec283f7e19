/**
 * A browser that reloads or reopens a tab fills in what the fields there held, by their order or id, and other fields
 * stand there by then. Here it fills in none: every tab begins with what the program itself stores.
 */
const FORM = 'neverFilledIn'
const form = document.createElement('form')
form.id = FORM
form.autocomplete = 'off'
document.body.append(form)

/** For a tick Firefox asks only the form that it belongs to, and for a list only the list. */
function joinForm(): void {
  for (const field of document.querySelectorAll('input:not([form], [type=password]), select:not([form])')) {
    field.setAttribute('form', FORM)
    if (field.matches('select')) field.setAttribute('autocomplete', 'off')
  }
}

joinForm()
// Most changes are of texts.
const addsElement = ({ addedNodes }: MutationRecord) => [...addedNodes].some(node => node instanceof Element)
new MutationObserver(changes => changes.some(addsElement) && joinForm()).observe(document.body, {
  childList: true,
  subtree: true,
})
// Firefox has filled in the markup before any module runs.
form.reset()
