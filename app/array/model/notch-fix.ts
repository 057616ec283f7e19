import { clamp, rounded } from '../../../core/numbers'
import { type ArrayMic, type ArraySpeaker, isSubGroup } from './array-project'
import { type AcousticScene, withFixedProcessing } from './prediction/acoustic-scene'
import { activeElements } from './prediction/elements'
import { preparedResponse } from './prediction/response-curve'
import { MAX_SPLAY } from './splay'

/** What the response panel shows of a notch fix. Names in `text` are plain text: escape it where it is shown. */
interface NotchFix {
  /** Splays were changed: commit the edit. */
  ok: boolean
  text: string
}

/** The search tries these steps in turn, degrees. */
const STEPS = [3, 1.5, 0.6, 0.25]
/** A smaller gain doesn't count on the way, dB. */
const SMALLEST_GAIN = 0.0001
/** A smaller one at the end isn't worth another rigging, and would read as 0.0 dB. */
const WORTH_IT = 0.05

type FlownArray = ArraySpeaker & { splays: number[] }

/**
 * Raises the deepest dip of the coherent response at a microphone, as its plot shows it, by changing the splays of the
 * flown arrays that are heard there. It may take seconds, so it pauses after every trial; only its last step writes the
 * better splays into the project. Refusals are thrown, with a text for the user.
 */
export function* fixNotch(scene: AcousticScene, mic: ArrayMic | undefined): Generator<undefined, NotchFix> {
  if (!mic) throw new Error('Pilih mikrofon dulu untuk menentukan titik yang mau diperbaiki.')
  const heard = new Set(activeElements(scene).map(({ speakerId }) => speakerId))
  const targets = scene.project.spk
    .filter(({ id }) => heard.has(id))
    .filter((speaker): speaker is FlownArray => isFlownArray(speaker, scene))
  if (!targets.length)
    throw new Error('Tidak ada array speaker aktif (dengan splay) yang menjangkau mikrofon ini.')

  const tried = new Map(targets.map(speaker => [speaker, { ...speaker, splays: [...speaker.splays] }]))
  const spk = scene.project.spk.map(speaker => tried.get(speaker as FlownArray) ?? speaker)
  const trial = withFixedProcessing({ ...scene, project: { ...scene.project, spk } })
  const worstNotch = notchMeter(trial, mic)
  const before = worstNotch()
  const after = yield* searchSplays([...tried.values()], before, worstNotch)
  if (!(after - before >= WORTH_IT)) {
    return {
      ok: false,
      text: 'Tidak ditemukan kombinasi splay yang memperbaiki notch di titik ini — kemungkinan dip-nya bukan dari interferensi antar-kabinet array (misalnya pantulan dinding atau satu speaker titik).',
    }
  }
  const touched = targets.filter(target => String(target.splays) !== String(tried.get(target)!.splays))
  for (const target of touched) Object.assign(target.splays, tried.get(target)!.splays)
  const names = touched.map(({ name }) => name).join(', ')
  return {
    ok: true,
    text: `Notch terdalam: ${oneDecimal(before)} dB → ${oneDecimal(after)} dB (+${oneDecimal(after - before)} dB). Splay diubah di: ${names}.`,
  }
}

const isFlownArray = (speaker: ArraySpeaker, { models }: AcousticScene) =>
  models.get(speaker.model)?.kind === 'array' && !isSubGroup(speaker) && Boolean(speaker.splays?.length)

/** Measures the lowest point of the plotted response, dB; −Infinity when there is none. */
function notchMeter(scene: AcousticScene, mic: ArrayMic): () => number {
  const response = preparedResponse([mic.x, mic.y, mic.z], { walls: scene.project.walls })
  return () => {
    const levels = response(activeElements(scene)).filter(Number.isFinite)
    return levels.length ? Math.min(...levels) : -Infinity
  }
}

/** Turns one joint after the other while that raises the notch. Returns the notch of the splays that are left. */
function* searchSplays(
  targets: readonly FlownArray[],
  before: number,
  worstNotch: () => number,
): Generator<undefined, number> {
  const joints = targets.reduce((sum, { splays }) => sum + splays.length, 0)
  let best = before
  const improves = (splays: number[], joint: number, splay: number): boolean => {
    const held = splays[joint]
    if (splay === held) return false
    splays[joint] = splay
    const notch = worstNotch()
    if (notch > best + SMALLEST_GAIN) {
      best = notch
      return true
    }
    splays[joint] = held
    return false
  }
  for (const step of STEPS) {
    for (let pass = 0, improved = true; improved && pass < 6 * joints + 20; pass++) {
      improved = false
      for (const { splays } of targets) {
        for (const [joint, start] of splays.entries()) {
          // Both directions start from the joint's value at the beginning of its turn, also after a better one.
          for (const splay of [start + step, start - step]) {
            if (improves(splays, joint, rounded(clamp(splay, 0, MAX_SPLAY), 2))) improved = true
            yield
          }
        }
      }
    }
  }
  return best
}

const oneDecimal = (value: number) => (Number.isFinite(value) ? value.toFixed(1) : '—')
