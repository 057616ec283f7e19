import * as v from 'valibot'

/*
 * What a tool's arguments are made of. One schema tells the model what to send and checks what it has sent, so:
 *
 * - Only the kind of a value is checked, and a few sizes. Most tools have a text or a reading of their own for an
 *   unknown choice.
 * - Every argument may be absent or null. One that is `needed` then reads as empty, and its tool says what is missing.
 * - A message completes the sentence "… harus berupa"; that of a `check` is a sentence of its own.
 */

const about = <Schema extends v.GenericSchema>(schema: Schema, description: string) =>
  v.nullish(v.pipe(schema, v.description(description)))

export const aNumber = v.pipe(v.number('angka'), v.finite('angka'))
export const aText = v.string('teks')

/** The library alone would take a list for a record. Members that aren't named are kept. */
export const aRecord = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    v.custom<object>(value => !Array.isArray(value), 'object'),
    v.looseObject(entries, 'object'),
  )

export const figure = (description: string) => about(aNumber, description)
export const text = (description: string) => about(aText, description)
export const flag = (description: string) => about(v.boolean('true atau false'), description)

/** For a value whose wrong unit, millimetres for metres say, would leave its workspace computing without end. */
export function figureUpTo(most: number, unit: string, description: string) {
  const range = `angka dalam ${unit}, paling jauh ${most} dari 0`
  return about(v.pipe(aNumber, v.minValue(-most, range), v.maxValue(most, range)), description)
}

export const choice = (choices: readonly string[], description: string) =>
  about(v.pipe(aText, v.metadata({ enum: choices })), description)

/** For a tool that would keep an unknown choice as it was sent, and simulate another. Blank text is none. */
export const knownChoice = (choices: readonly string[], description: string) =>
  about(
    v.pipe(
      aText,
      v.values([...choices, ''], `salah satu dari ${choices.join(', ')}`),
      v.metadata({ enum: choices }),
    ),
    description,
  )

export const record = <Entries extends v.ObjectEntries>(entries: Entries, description: string) =>
  about(aRecord(entries), description)

export const list = <Item extends v.GenericSchema>(item: Item, description: string) =>
  about(v.array(item, 'daftar'), description)

/** Required of the model. */
export const needed = <Schema extends v.GenericSchema, const Empty extends v.InferInput<Schema> | null>(
  { wrapped }: { wrapped: Schema },
  empty: Empty,
) => v.nullish(wrapped, empty)

/** Reads what was sent in a way of its own before it is checked. The model is told of `schema` alone. */
export const readWith = <Schema extends v.GenericSchema>(read: (sent: unknown) => unknown, schema: Schema) =>
  v.nullish(v.pipe(v.unknown(), v.transform(read), schema))

/** Of the wrong kind, the argument counts as absent. */
export const orAbsent = <Schema extends v.GenericSchema>(schema: Schema) =>
  readWith(sent => (v.is(schema, sent) ? sent : undefined), schema)

/** A number that may be written as text. Blank text is none. */
export const numberOrText = (description: string) =>
  readWith(sent => {
    if (typeof sent !== 'string') return sent
    if (!sent.trim()) return null
    return Number.isFinite(Number(sent)) ? Number(sent) : sent
  }, figure(description))

/** The same, where anything else counts as 0. */
export const numberElseZero = (description: string) =>
  readWith(sent => (Number.isFinite(Number(sent)) ? Number(sent) : 0), figure(description))

/** What is no list reads as an empty one, which its tool refuses. */
export const neededList = <Schema extends v.GenericSchema<unknown[]>>({ wrapped }: { wrapped: Schema }) =>
  needed(
    readWith(sent => (Array.isArray(sent) ? sent : []), wrapped),
    [],
  )

/** The tool judges the value itself, whatever its kind. The model is told of `offered`. */
export const unchecked = (offered: Record<string, unknown>, description: string) =>
  about(v.pipe(v.unknown(), v.metadata(offered)), description)
