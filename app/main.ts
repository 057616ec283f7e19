// The window's table of contents: the twelve subsystems, in start-up order. A module registers its start-up hooks
// while it loads; they run in this order when the window's content is ready.

// The interior's chambers and layout checks
import './chambers/main'
// The shell, with the dictionary and the project files
import './shell/main'
import './project/main'
// One driver in one box; its hook asks for the first simulation
import './design/main'
import './shell/boot/after-first-request'
// Multi-way systems
import './multiway/main'
// Drawings, 3-D cabinet and fabrication
import './drawings/main'
// Audio Sim and measurement files
import './audiosim/main'
// The array's acoustic model: arithmetic, with one store to load
import './array/system-sync'
// The Array workspace
import './array/workspace/main'
// Live measurement
import './measurement/main'
// The box again, backwards from a target response
import './design/reverse/main'
// Live Control
import './livecontrol/main'
// Start-up ends on the Array view
import './shell/boot/first-view'
import { isPhoneBuild } from './shell/boot/phone-build'
import { startWhenContentIsReady } from './shell/start-up'

// What the phone build leaves out. Start-up waits for it, so every name is on the page when start-up is over.
const deskOnly = () => [
  // The interior designer, with the symbols that it draws
  import('./designer/main'),
  // The assistant
  import('./assistant/main'),
]

startWhenContentIsReady(isPhoneBuild ? [] : deskOnly())
