// The venue in 3-D, piece by piece. Whatever uses the 3-D library is imported from here, so that it arrives with it.
import { redraw } from '../redraw'
import { showVenue } from './frame'
import './room'
import './speakers'
import './microphones'
import './walls'
import './report'
import '../venue-mesh/main'
import '../pointer/main'

redraw.buildRoom()
redraw.buildSpeakers()
redraw.buildMics()
redraw.buildWalls()
redraw.frameView()
showVenue()
