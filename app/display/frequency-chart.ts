import type { Chart, ChartConfiguration, ChartDataset, TooltipItem } from 'chart.js'
import type { Point } from '../../core/geometry/outline'
import { chartGridColor, chartLabelColor } from '../shell/theme'
import { frequencyLabel } from './frequency-axis'

export type Series = ChartDataset<'line', Point[]> & {
  /**
   * Marks the points as thinned out already. Otherwise the library draws only the lowest and the highest of those
   * that share a pixel, which bends steep flanks.
   */
  _decimated?: true
}
export type FrequencyChart = Chart<'line', Point[]>

interface FrequencyChartOptions {
  /** Limits of the value axis; with them the chart never rescales to its data. */
  min?: number
  max?: number
  /** Of the value axis. With it the frequency axis is titled too. */
  title?: string
  /** Of a second value axis on the right, "y1", which scales to its data. */
  rightTitle?: string
  series: Series[]
  /** Shown or not, or shown with colour boxes and text of these sizes in px. */
  legend: boolean | { box: number; text: number }
  /** Appears without animation. */
  isStill?: boolean
  /** The theme's by default. */
  colors?: { grid: string; label: string }
  tooltip(item: TooltipItem<'line'>): string
}

const FREQUENCY_TICKS = [10, 50, 100, 500, 1000, 5000, 10_000, 20_000]

/** The same series drawn point for point. */
export const exact = (series: Series): Series => ({ ...series, _decimated: true })

/** A line chart from 10 Hz to 20 kHz. */
export function configuration(options: FrequencyChartOptions): ChartConfiguration<'line', Point[]> {
  const { grid: gridColor, label: labelColor } = options.colors ?? {
    grid: chartGridColor(),
    label: chartLabelColor(),
  }
  const ticks = { color: labelColor, font: { size: 9 } }
  const grid = () => ({ color: gridColor })
  const title = (text?: string) => ({ display: Boolean(text), text, color: labelColor, font: { size: 10 } })
  const legend = typeof options.legend === 'object' ? options.legend : { box: 18, text: 10 }
  return {
    type: 'line',
    data: { datasets: options.series.map(exact) },
    options: {
      // Points arrive as the library keeps them, in ascending order: nothing to parse, sort or thin out.
      parsing: false,
      normalized: true,
      // A chart in a hidden view has no size to respond to, yet its picture may be wanted: `fitToBox` sets the size.
      responsive: false,
      maintainAspectRatio: false,
      animation: !options.isStill && { duration: 250 },
      interaction: { mode: 'nearest', axis: 'x', intersect: false },
      elements: { line: { tension: 0, borderJoinStyle: 'round' }, point: { radius: 0, hoverRadius: 3 } },
      scales: {
        x: {
          type: 'logarithmic',
          min: 10,
          max: 20_000,
          grid: grid(),
          title: title(options.title && 'Hz'),
          afterBuildTicks: axis => {
            axis.ticks = FREQUENCY_TICKS.map(value => ({ value }))
          },
          ticks: {
            ...ticks,
            autoSkip: false,
            maxRotation: 0,
            callback: value => frequencyLabel(Number(value)),
          },
        },
        y: {
          type: 'linear',
          min: options.min,
          max: options.max,
          grid: grid(),
          ticks,
          title: title(options.title),
        },
        ...(options.rightTitle && {
          y1: {
            type: 'linear',
            position: 'right',
            grid: { drawOnChartArea: false },
            ticks,
            title: title(options.rightTitle),
          },
        }),
      },
      plugins: {
        legend: {
          display: Boolean(options.legend),
          labels: { color: labelColor, font: { size: legend.text }, boxWidth: legend.box, boxHeight: 1 },
        },
        tooltip: {
          callbacks: {
            title: items => (items.length ? `${Number(items[0].parsed.x?.toPrecision(4))} Hz` : ''),
            label: options.tooltip,
          },
        },
      },
    },
  }
}

/**
 * Keeps a chart as large as the element around its canvas, until the returned function is called. While that element
 * is hidden the chart keeps its last size.
 */
export function fitToBox(chart: Chart): () => void {
  const box = chart.canvas.parentElement
  const observer = new ResizeObserver(([{ contentRect }]) => {
    if (!contentRect.width || !contentRect.height) return
    // While a chart animates it puts a new size off until its next frame, which a chart built hidden never gets.
    chart.stop()
    chart.resize(contentRect.width, contentRect.height)
  })
  if (box) observer.observe(box)
  return () => observer.disconnect()
}
