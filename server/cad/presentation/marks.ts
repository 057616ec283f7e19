import type { Point } from '../../../core/geometry/outline'
import { clamp, rounded } from '../../../core/numbers'

// The marks of a drawing as SVG text. Lengths are mm on the paper, with y downward.

/** A part of the page. */
export interface Area extends Point {
  width: number
  height: number
}

export const INK = {
  main: '#161a24',
  faint: '#5b6478',
  rule: '#c9cedb',
  wood: '#ece6da',
  blue: '#1668dc',
  red: '#c62828',
}

type Attributes = Record<string, string | number | undefined>

/** XML can't hold most control characters or half a surrogate pair, not even by their number. */
const escaped = (value: string) =>
  value.replace(/[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, ' ').replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

/** `content` is markup; words go in through `text`. */
export function element(name: string, attributes: Attributes, content: string[] = []): string {
  const written = Object.entries(attributes).flatMap(([key, value]) =>
    value === undefined ? [] : ` ${key}="${typeof value === 'number' ? rounded(value, 3) : escaped(value)}"`,
  )
  return `<${name}${written.join('')}>${content.join('')}</${name}>`
}

export const pen = (stroke: string, width: number, dashes?: string): Attributes => ({
  fill: 'none',
  stroke,
  'stroke-width': width,
  'stroke-dasharray': dashes,
})

export const line = (from: Point, to: Point, look: Attributes) =>
  element('line', { x1: from.x, y1: from.y, x2: to.x, y2: to.y, ...look })

export const rect = ({ x, y, width, height }: Area, look: Attributes) =>
  element('rect', { x, y, width, height, ...look })

export const path = (name: 'polygon' | 'polyline', points: Point[], look: Attributes) =>
  element(name, { points: points.map(({ x, y }) => `${rounded(x, 3)},${rounded(y, 3)}`).join(' '), ...look })

/** `id` has to be the only one of its name on the page. */
export const clippedTo = (area: Area, id: string, content: string) =>
  element('clipPath', { id }, [rect(area, {})]) + element('g', { 'clip-path': `url(#${id})` }, [content])

export interface Lettering {
  size?: number
  anchor?: 'middle' | 'end'
  fill?: string
  bold?: boolean
  /** Reads from the bottom up. */
  upright?: boolean
  /** Longer words are set smaller, and at last cut short. */
  room?: number
}

/** Generous width of a letter in shares of its size; the server has no face to measure. */
const LETTER = 0.62
const SMALLEST = 1.8

export function text({ x, y }: Point, words: string, lettering: Lettering = {}): string {
  const { size = 2.8, anchor, fill = INK.main, bold, upright, room = Infinity } = lettering
  const letter = bold ? 1.15 * LETTER : LETTER
  const fitted = clamp(room / (letter * words.length), SMALLEST, size)
  const most = Math.round(room / (letter * fitted))
  const shown = words.length > most ? `${words.slice(0, most - 1)}…` : words
  const transform = upright ? `rotate(-90 ${rounded(x, 3)} ${rounded(y, 3)})` : undefined
  const look = {
    'font-size': fitted,
    'font-weight': bold ? 700 : undefined,
    'text-anchor': anchor,
    fill,
    transform,
  }
  return element('text', { x, y, ...look }, [escaped(shown)])
}

/** A block's title over a rule. Its content begins `HEADING` further down. */
export const heading = ({ x, y, width }: Area, title: string) =>
  text({ x, y: y + 3.5 }, title, { size: 3.2, bold: true }) +
  line({ x, y: y + 5.2 }, { x: x + width, y: y + 5.2 }, pen(INK.main, 0.3))

export const HEADING = 6

/** A length on the cabinet, to a tenth. */
export const mm = (length: number) => String(rounded(length, 1))
