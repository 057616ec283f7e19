/** Bytes of a design file that can still be opened. */
export const LARGEST = 25 * 1024 * 1024

/** Indented for whoever reads it, unless that makes it too large: finely measured polars are mostly indentation. */
export function fileText(design: object): string {
  const text = JSON.stringify(design, null, 2)
  return new Blob([text]).size > LARGEST ? JSON.stringify(design) : text
}
