/** One text in both languages; a plain string reads the same in both. Without `en`, English shows `id`. */
export type Entry = string | { id: string; en?: string }

/** The texts of one area of the interface, by key. Leading and trailing blanks belong to a text. */
export type TextTable = Record<string, Entry>
