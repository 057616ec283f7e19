/*
 * Times the assistant in a browser window: building the design's snapshot, bringing a streamed
 * piece to its bubble, and showing a long reply. The provider starts first because the workstation
 * is given its address, and the key is stored before the page opens. The last measurement replaces
 * the page's fetch, so anything that needs the real relay has to run before it.
 */
import { chromium } from 'playwright-core'
import { held, startScriptedProvider } from '../test/scripted-provider'
import { startWorkstation } from '../test/window/workstation'

// In the real window, through the real relay.

const provider = await startScriptedProvider()
const { address, browserAddress, stop } = await startWorkstation({ QUORSEL_AI_URL: provider.url })
const browser = await chromium.connect(browserAddress)
const window = await browser.newPage({ viewport: { width: 1440, height: 900 } })
await window.request.post(`${address}api/settings/api-key`, { data: { apiKey: 'sk-scripted' } })
await window.goto(address)
// Until the page has set DS the comparison is with undefined and therefore false, so this simply
// goes on waiting.
await window.waitForFunction(() => Reflect.get(globalThis, 'DS')?.elements.length > 1)
await window.evaluate("switchView('ai')")

/** Prints the median of eleven rounds, each of which tells its own milliseconds. */
async function report(name: string, round: () => Promise<number>): Promise<void> {
  const times: number[] = []
  while (times.length < 11) times.push(await round())
  // The comparator matters, as a plain sort would compare the numbers as text and put 10 before 9.
  // Index 5 is the middle of eleven.
  console.log(`${name.padEnd(64)} ${times.sort((a, b) => a - b)[5].toFixed(1)} ms`)
}

/**
 * The work is source text run inside the page and timed by the page's clock, so the trip between
 * this process and the browser isn't counted. It may use await.
 */
const timed = (work: string) =>
  window.evaluate<number>(`(async () => {
    const start = performance.now()
    ${work}
    return performance.now() - start
  })()`)

await report("the default design's snapshot (under 10 ms)", () => timed('buildFreshStateInjection()'))

await report('a piece of text from the provider to its bubble (under 50 ms)', async () => {
  // The reply is held open after its text, so that the bubble is still there to be seen. It is
  // released only once the time has been taken.
  const { pause, release } = held()
  provider.script({ text: 'Piece', pause })
  // The observer is in place before the message is sent, or a quick piece could be missed.
  // Date.now is used because performance.now counts from each process's or page's own start and
  // couldn't be set against the provider's time.
  const shownAt = await window.evaluate<number>(`new Promise(shown => {
    const watch = () => document.querySelector('.typing')?.textContent && shown(Date.now())
    new MutationObserver(watch).observe(chatMsgs, { childList: true, subtree: true })
    chatInput.value = 'Hi'
    sendChat()
  })`)
  release()
  // The next round must not find this round's bubble, so wait until it has gone.
  await window.waitForSelector('.typing', { state: 'detached' })
  return shownAt - provider.requests[0].receivedAt
})

// The pieces come from within the page, a hundred to a block: this is the window's share alone.
await window.evaluate(`
  const piece = i => (i === 0 ? '\\n' : '**42 Hz** ')
  const line = (_, i) => 'data: ' + JSON.stringify({ choices: [{ delta: { content: piece(i) } }] }) + '\\n'
  const block = Array.from({ length: 100 }, line).join('')
  globalThis.fetch = async () => new Response(new Blob(Array(50).fill(block)))`)
// Emptying the list keeps the rounds alike, and reading offsetHeight forces the layout to happen
// within the measured time.
await report('a reply of 5,000 pieces, all bold (under 300 ms)', () =>
  timed('chatMsgs.replaceChildren(); await streamAI(); chatMsgs.offsetHeight'),
)
await stop()
provider.stop()
