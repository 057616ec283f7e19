import { viewportCanvas } from '../viewport-canvas'
import './floating-window'
import './named-views'

// The 3-D library is the largest piece of the window. It comes when everything else has been painted.
if (viewportCanvas) requestAnimationFrame(() => setTimeout(() => import('./main')))
