// The pieces of the charting library that line charts over frequency need. Import this file with import(): charts
// are in views that open later than the first paint.
import {
  Chart,
  Filler,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  LogarithmicScale,
  PointElement,
  Tooltip,
} from 'chart.js'
import { TEXT_FACE } from './text/faces'

Chart.register(
  Filler,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  LogarithmicScale,
  PointElement,
  Tooltip,
)
Chart.defaults.font.family = TEXT_FACE

export { Chart }
