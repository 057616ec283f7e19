// Two windows on one controller would each show as applied what the other has replaced, and write it back.
import { isEnglish } from '../shell/i18n/tr'

/** Ends when this window has let go of the controller. The next claim waits for it, or it would meet its own lock. */
let former: Promise<unknown> = Promise.resolve()

const isTaken = () =>
  new Error(
    isEnglish()
      ? 'another window of this browser is connected. Disconnect there first'
      : 'jendela lain dari browser ini sedang terhubung. Putuskan dulu di sana',
  )

/** Returns what lets go of the controller again; the browser does so for a window that closes. */
export const claimController = () =>
  new Promise<() => void>((resolve, reject) => {
    const request = () =>
      navigator.locks.request('quorsel-dsp-controller', { ifAvailable: true }, lock =>
        lock ? new Promise<void>(letGo => resolve(letGo)) : reject(isTaken()),
      )
    former = former.then(request).catch(reject)
  })
