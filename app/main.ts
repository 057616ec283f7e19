// The window's table of contents: every subsystem once, in start-up order. A module registers its start-up hooks
// while it loads; they run in this order when the window's content is ready.
import './shell/main'
import './project/main'
import './design/main'
import './chambers/main'
import './multiway/main'
import './drawings/main'
import './audiosim/main'
import './array/system-sync'
import './array/workspace/main'
import './measurement/main'
import './design/reverse/main'
import './livecontrol/main'
import './shell/boot/first-view'
import { isPhoneBuild } from './shell/boot/phone-build'
import { startWhenContentIsReady } from './shell/start-up'

// What the phone build leaves out. Start-up waits for it, so every name is on the page when start-up is over.
const deskOnly = () => [import('./designer/main'), import('./assistant/main')]

startWhenContentIsReady(isPhoneBuild ? [] : deskOnly())
