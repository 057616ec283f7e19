/*
 * Decides whether parsed file content may be opened as a design, and throws at the first fault.
 * The checks go from the outside in: format and version, structure, room and audience sizes,
 * object counts, speakers, model definitions, and last the venue's limits. Later steps lean on
 * earlier ones: the casts rely on the structure check, and the cabinet sum relies on speakers that
 * are known to be records. Nothing is changed or filled in here.
 */
import { isRecord } from '../../../../core/is-record'
import type { ArrayProject } from '../../model/array-project'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { cabinetsOf, demandCabinets, demandSizes, MOST_OBJECTS } from '../../model/venue-limits'
import { asNumber, type CheckedDesign, type Fields, isNumber } from './file-values'

export const QSD_FORMAT = 'quorsel-array-design'
export const QSD_VERSION = 1

/** Throws the text for the first thing that is wrong, in the order in which a user can mend the file. */
export function validateQsd(file: unknown, models: Catalogue): asserts file is CheckedDesign {
  const design = isRecord(file) ? file : {}
  check(design.format === QSD_FORMAT, 'Format file bukan desain Array 3D QUORSEL (.qsd).')
  const version = design.schemaVersion
  check(version === QSD_VERSION, `Versi format ${version || 'tidak diketahui'} belum didukung.`)

  const project = isRecord(design.project) ? design.project : {}
  const { spk, mic, walls } = project
  // Room and audience need only be present here; checkSizes then refuses one without usable sizes.
  const isComplete = project.room && project.aud && Array.isArray(spk) && Array.isArray(mic)
  check(isComplete, 'Struktur desain tidak lengkap (ruang, area penonton, speaker, atau mikrofon tidak ada).')
  checkSizes(project.room as Fields, project.aud as Fields)
  // Walls are optional: a value that is not a list passes.
  const isSafe =
    (spk as unknown[]).length <= MOST_OBJECTS.spk &&
    (mic as unknown[]).length <= MOST_OBJECTS.mic &&
    !(Array.isArray(walls) && walls.length > MOST_OBJECTS.walls)
  check(isSafe, 'Jumlah objek pada desain melebihi batas file yang aman.')

  const definitions = design.modelDefinitions
  // An own key is enough, even with null as its definition; inherited names such as toString do
  // not count.
  const isKnown = (key: string) =>
    models.has(key) || (isRecord(definitions) && Object.hasOwn(definitions, key))
  checkSpeakers(spk as unknown[], isKnown)
  check(definitions == null || isRecord(definitions), 'Data model kabinet tidak valid.')

  const isFlown = (key: string) => {
    // The kind that the file brings goes before the catalogue's.
    const brought = isRecord(definitions) ? definitions[key] : undefined
    return ((isRecord(brought) && brought.kind) || models.get(key)?.kind) === 'array'
  }
  checkLimits(project as unknown as ArrayProject, isFlown)
}

/** What a file holds beyond the limits would be stored, and then keep every later start from its first map. */
function checkLimits({ room, aud, areas, spk }: ArrayProject, isFlown: (modelKey: string) => boolean): void {
  demandSizes({ room, aud, areas: Array.isArray(areas) ? areas.filter(isRecord) : [] })
  demandCabinets(spk.reduce((sum, speaker) => sum + cabinetsOf(speaker, isFlown(String(speaker.model))), 0))
}

function checkSizes(room: Fields, aud: Fields): void {
  for (const side of ['w', 'l', 'h']) {
    check(isNumber(room[side]) && asNumber(room[side]) > 0, `Dimensi ruang ${side} tidak valid.`)
  }
  for (const size of ['w', 'z0', 'z1']) {
    // Only the width must be above 0; z0 and z1 may be 0 or negative.
    const isValid = isNumber(aud[size]) && (size !== 'w' || asNumber(aud.w) > 0)
    check(isValid, `Ukuran area penonton ${size} tidak valid.`)
  }
}

function checkSpeakers(speakers: readonly unknown[], isKnown: (modelKey: string) => boolean): void {
  const ids = new Set<number>()
  for (const entry of speakers) {
    const speaker = isRecord(entry) ? entry : {}
    // Compared as numbers, so 3 and "3" are duplicates. A null entry has no id and fails here.
    const id = asNumber(speaker.id)
    check(Number.isFinite(id) && !ids.has(id), 'ID speaker tidak valid atau duplikat.')
    ids.add(id)
    const isPlaced = [speaker.x, speaker.y, speaker.z].every(isNumber)
    const name = speaker.name || speaker.id
    check(speaker.model && isPlaced, `Posisi atau model speaker ${name} tidak valid.`)
    const model = String(speaker.model)
    check(isKnown(model), `Data model “${model}” tidak disertakan dalam file.`)
  }
}

function check(isRight: unknown, message: string): void {
  if (!isRight) throw new Error(message)
}
