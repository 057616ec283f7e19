import { charts } from '../../design/results/response-charts'
import { Chart } from '../../display/chart-kit'
import { configuration, type FrequencyChart } from '../../display/frequency-chart'

/** px, in the proportions of a chart's place on the page. */
const SIZE = { width: 600, height: 315 }
const ON_PAPER = { grid: '#d8dbe2', label: '#4e5870' }

/** The chart on this canvas as it stands, for paper: the screen's is transparent, may have a white grid, and has no size before its view was shown. */
export function chartPicture(canvasId: string): HTMLCanvasElement | undefined {
  const shown = Object.values(charts).find(chart => chart?.canvas.id === canvasId)
  if (!shown) return undefined
  const copy = new Chart(Object.assign(document.createElement('canvas'), SIZE), printed(shown))
  const { width, height } = copy.canvas
  const picture = Object.assign(document.createElement('canvas'), { width, height })
  const ctx = picture.getContext('2d')!
  // A JPEG has no transparency, and would print it black.
  ctx.fillStyle = '#fff'
  ctx.fillRect(0, 0, width, height)
  ctx.drawImage(copy.canvas, 0, 0)
  copy.destroy()
  return picture
}

function printed(shown: FrequencyChart) {
  const setup = configuration({
    min: shown.scales.y.min,
    max: shown.scales.y.max,
    series: shown.data.datasets
      .filter((_, i) => shown.isDatasetVisible(i))
      .map(series => ({ ...series, data: [...series.data] })),
    legend: Boolean(shown.options.plugins?.legend?.display),
    isStill: true,
    colors: ON_PAPER,
    tooltip: () => '',
  })
  return { ...setup, options: { ...setup.options, devicePixelRatio: 2 } }
}
