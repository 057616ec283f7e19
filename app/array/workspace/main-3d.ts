// The venue in 3-D, piece by piece. Whatever uses the 3-D library is imported from here, so that it arrives with it.
import { stopWaitingForFirstPicture } from '../../shell/timing/first-picture'
import { painted } from '../../shell/timing/wait'
import { firstMap } from './maps/coverage-maps'
import { redraw } from './redraw'
import { showVenue } from './scene/frame'
import './scene/room'
import './scene/speakers'
import './scene/microphones'
import './scene/walls'
import './scene/report'
import './venue-mesh/main'
import './pointer/main'

redraw.buildRoom()
redraw.buildSpeakers()
redraw.buildMics()
redraw.buildWalls()
redraw.frameView()
// The map may be finished after the venue's first frame, and then shows in the next one.
Promise.all([showVenue(), firstMap]).then(painted).then(stopWaitingForFirstPicture)
