/** A bubble's text: plain, or a stretch inside one mark. */
export type Marked = string | { tag: Tag; inner: Marked[] }

/** In the order in which they are looked for. None matches around nothing. */
const MARKS = [
  { tag: 'strong', pattern: /\*\*(.+?)\*\*/g, width: 2 },
  { tag: 'em', pattern: /\*([^*]+)\*/g, width: 1 },
  { tag: 'code', pattern: /`([^`]+)`/g, width: 1 },
] as const
type Tag = (typeof MARKS)[number]['tag']

/** One line's bold, italics and code. Marks may cross each other, so each character notes those it lies in. */
export function markedLine(line: string): Marked[] {
  if (!/[*`]/.test(line)) return line ? [line] : []
  let text = line
  let bits: number[] = Array(line.length).fill(0)
  for (const [level, { pattern, width }] of MARKS.entries()) {
    const isMarker: boolean[] = []
    for (const { index, 0: span } of text.matchAll(pattern)) {
      for (let i = 0; i < span.length; i++) {
        bits[index + i] |= 1 << level
        isMarker[index + i] = i < width || i >= span.length - width
      }
    }
    text = text.replace(pattern, '$1')
    bits = bits.filter((_, at) => !isMarker[at])
  }
  return nested(text, bits, 0)
}

function nested(text: string, bits: number[], level: number): Marked[] {
  if (level === MARKS.length) return [text]
  const isInside = (at: number) => (bits[at] >> level) & 1
  const stretches: Marked[] = []
  for (let start = 0, end = 1; end <= text.length; end++) {
    if (end < text.length && isInside(end) === isInside(start)) continue
    const inner = nested(text.slice(start, end), bits.slice(start, end), level + 1)
    stretches.push(...(isInside(start) ? [{ tag: MARKS[level].tag, inner }] : inner))
    start = end
  }
  return stretches
}
