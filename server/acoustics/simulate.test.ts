/*
 * Runs whole designs through simulate and checks the reply against formulas, against a second
 * design that differs in one respect, or against the text it should carry. Each case names only
 * its changes to the example design, so the expected numbers also depend on that design: 60 L
 * tuned to 42 Hz, with a port of 7 cm. The last test leaves single figures aside and feeds in
 * distorted designs, where a result must be finite or the design refused.
 */
import { describe, expect, test } from 'vitest'
import type { BoxType, DriverParams } from '../../contract/simulation'
import { Refusal } from '../refusal'
import { chamber, duct, exampleDesign } from './example-design'
import { simulate } from './simulate'

const figures = (changes: Parameters<typeof exampleDesign>[0]) => simulate(exampleDesign(changes)).metrics

describe('the driver', () => {
  test('Fs, Qes, Qms, Vas, Re and Sd lead: the rest may contradict them or be missing', () => {
    const { spl, impedance } = simulate(exampleDesign())
    // Each of the four contradicts the driver or is missing. The curves must be equal to the last
    // digit, so none of these values may enter the calculation.
    const other = simulate(exampleDesign({ driver: { Qts: 0.9, Bl: 0, Mms: 0.3, Cms: 0 } }))
    expect([other.spl, other.impedance]).toEqual([spl, impedance])
  })

  test('the flat part of the curve lies at the typed sensitivity', () => {
    // Without coil inductance and without a port nothing bends the curve at 2 kHz, so the level
    // there is the sensitivity itself.
    const { spl, frequencies } = simulate(
      exampleDesign({ driver: { SPL_1W: 91, Le: 0 }, box: { type: 'sealed' } }),
    )
    expect(spl[frequencies.findIndex(f => f > 2000)]).toBeCloseTo(91, 1)
  })

  test('a larger coil lowers the treble and raises its impedance', () => {
    const [small, large] = [0.2, 2].map(Le => simulate(exampleDesign({ driver: { Le } })))
    // Point 350 of the frequency grid lies near 7.9 kHz, where the inductance of the coil
    // outweighs its resistance.
    expect(large.spl[350]).toBeLessThan(small.spl[350] - 6)
    expect(large.impedance[350]).toBeGreaterThan(small.impedance[350] * 2)
  })
})

test('a load of 2 Ω is named, one of 4 Ω is not', () => {
  const [low, usual] = [2, 4].map(Re => simulate(exampleDesign({ driver: { Re } })).driverWarning)
  expect(low).toMatch(/^The impedance falls to 2\.\d+ Ω at \d+ Hz/)
  expect(usual).toBe('')
})

test('an F3 that only the hump at the tuning reaches is named with its dip', () => {
  const { metrics, frequencies, spl } = simulate(exampleDesign({ box: { volume: 400, tuningFreq: 24 } }))
  const between = (low: number, high: number) =>
    spl.filter((_, i) => frequencies[i] > low && frequencies[i] < high)
  // The whole match comes first and turns into NaN, hence the skipped place. The minus in the
  // pattern is the sign − that the note prints, not a hyphen.
  const [, dip, at, from] = /dips to −(\S+) dB at (\d+) Hz: it stays within 3 dB from (\d+) Hz/
    .exec(metrics.f3Note ?? '')!
    .map(Number)
  const floor = metrics.maxSPL_1W - 3
  expect(metrics.f3).toBeLessThan(25)
  expect(metrics.maxSPL_1W - Math.min(...between(metrics.f3, 200))).toBeCloseTo(dip, 1)
  // The note gives whole Hz, so the lowest point may lie up to half a hertz beside `at`. The
  // margins of 1 Hz around `from` below have the same reason.
  expect(Math.min(...between(at - 1, at + 1))).toBe(Math.min(...between(metrics.f3, 200)))
  expect(Math.min(...between(from + 1, 200))).toBeGreaterThan(floor)
  expect(Math.max(...between(at, from - 1))).toBeLessThan(floor)
  // A flat box has none, nor has a long port's own notch an octave higher.
  expect(figures({})).not.toHaveProperty('f3Note')
  expect(figures({ box: { volume: 12, tuningFreq: 35 }, port: { diameter: 10 } })).not.toHaveProperty(
    'f3Note',
  )
})

describe('the port', () => {
  test('its air inside the shell needs room beside that of the box', () => {
    // 600 × 120 mm, 528 mm of it inside: 38 L. The first shell holds 286 L, the second 214 L.
    const port = { shape: 'slot' as const, widthMm: 600, heightMm: 120, lengthMm: 546 }
    // The needed 278 L less 1% is 275 L: 286 L passes and 214 L doesn't.
    const warningIn = (W: number, H: number, D: number) =>
      simulate(exampleDesign({ box: { volume: 240 }, port, options: { W, H, D } })).volumeWarning
    expect(warningIn(700, 800, 600)).toBe('')
    expect(warningIn(650, 700, 560)).toContain(
      'less than the 240.0 L of this design and the 38.0 L in its port',
    )
  })

  test('a longer one tunes lower, and the reply says what changed', () => {
    const [short, long] = [60, 200].map(lengthMm => figures({ port: { lengthMm } }))
    expect(long.tuningFreq).toBeLessThan(short.tuningFreq)
    expect(long.fbPortLengthOverride).toMatchObject({ requestedFb: 42, derivedFb: long.tuningFreq })
    // The length that was asked for comes back as it is, 200 mm as 20 cm.
    expect(long.portRecommendation?.length).toBe(20)
  })

  test('the recommended length brings the box to the tuning that was asked for', () => {
    const { portRecommendation } = figures({ box: { tuningFreq: 35 } })
    const lengthMm = (portRecommendation?.length ?? 0) * 10
    // The request still asks for 42 Hz here, but a given length decides the tuning. The advice is
    // rounded to whole millimetres, which leaves a small error in Hz.
    expect(Math.abs(figures({ port: { lengthMm } }).tuningFreq - 35)).toBeLessThan(0.2)
    // Helmholtz: l = c² S / (ω² V) − 1.463 r
    const helmholtz = (343 ** 2 * Math.PI * 0.035 ** 2) / ((2 * Math.PI * 35) ** 2 * 0.06) - 1.463 * 0.035
    // The formula gives about 105 mm for a port of 7 cm in 60 L; 5 mm either way is allowed.
    expect(Math.abs(lengthMm / 1000 - helmholtz)).toBeLessThan(0.005)
  })

  test('a slot is a port of its area and keeps its own sizes', () => {
    const port = { shape: 'slot', widthMm: 125, heightMm: 70 } as const
    // The round port of equal area in cm: 12.5 × 7 = 87.5 cm², so 10.6 cm across.
    const diameter = 20 * Math.sqrt((12.5 * 7) / Math.PI / 100)
    const slot = figures({ port })
    expect(slot.portRecommendation).toMatchObject(port)
    expect(slot.portRecommendation).not.toHaveProperty('diameter')
    expect(slot.f3).toBe(figures({ port: { diameter } }).f3)
  })

  test('a hole too small for the tuning is replaced by the smallest that reaches it', () => {
    const { portRecommendation, tuningFreq } = figures({ box: { volume: 100, tuningFreq: 60 } })
    expect(tuningFreq).toBe(60)
    // 1.8 cm is the thickness of the panel: the port has shrunk to a bare hole and can only grow
    // wider.
    expect(portRecommendation?.length).toBe(1.8)
    expect(portRecommendation?.diameter).toBeGreaterThan(9)
    expect(portRecommendation?.note).toContain(`takes ⌀ ${portRecommendation?.diameter} cm`)
  })

  test('air speed follows from rated power', () => {
    const [low, high] = [100, 400].map(Pe => figures({ driver: { Pe } }).portRecommendation?.velocity ?? 0)
    // Four times the power moves the air twice as fast.
    expect(high / low).toBeCloseTo(2, 1)
  })
})

describe('figures', () => {
  test.each(['sealed', 'ported'] as const)('a bigger %s box goes deeper', type => {
    const [small, big] = [45, 90].map(volume => figures({ box: { type, volume } }))
    expect(big.f10).toBeLessThan(small.f10)
  })

  test('the maximum level is what power allows, or what excursion allows if that is less', () => {
    // 100 W lies 20 dB above the 97.5 dB of 1 W. Without a rated power, the last line of this test
    // expects just that level at 1 W.
    expect(figures({ driver: { Pe: 100 } }).maxSPL).toBeCloseTo(117.5, 1)
    const [short, long] = [0.001, 0.002].map(Xmax => figures({ driver: { Xmax } }).maxSPL)
    // Twice the stroke allows four times the power, 6 dB. Xmax is so short here that excursion
    // sets the limit in both designs.
    expect(long - short).toBeCloseTo(20 * Math.log10(2), 0)
    expect(figures({ driver: { Pe: 0 } }).maxSPL).toBeCloseTo(97.5, 1)
  })

  test('a narrow port takes its share off the realistic maximum', () => {
    const [narrow, wide] = [5, 20].map(diameter => figures({ port: { diameter } }))
    // 6 dB less means that the port follows only up to a quarter of the power.
    expect(narrow.maxSPL_breakdown?.netMaxSPL_dB).toBeLessThan(narrow.maxSPL - 6)
    // Exact equality holds because a port that isn't the limit leaves the power untouched, and
    // both figures are rounded alike.
    expect(wide.maxSPL_breakdown?.netMaxSPL_dB).toBe(wide.maxSPL)
  })

  test('filling lowers the Q of a closed box and makes it seem larger', () => {
    const [empty, full] = (['none', 'wool'] as const).map(damping =>
      figures({ box: { type: 'sealed' }, options: { damping } }),
    )
    expect(full.qtc).toBeLessThan(empty.qtc * 0.95)
    // A larger volume is a softer spring, so the resonance falls along with the Q.
    expect(full.tuningFreq).toBeLessThan(empty.tuningFreq * 0.97)
  })

  test('a bandpass box passes a band around its tuning', () => {
    const design = exampleDesign({ box: { type: 'bandpass', tuningFreq: 70 }, port: { diameter: 10 } })
    const { spl, frequencies, metrics } = simulate(design)
    const at = (frequency: number) => spl[frequencies.findIndex(f => f >= frequency)]
    expect(at(70)).toBeGreaterThan(at(20) + 12)
    expect(at(70)).toBeGreaterThan(at(300) + 12)
    // The closed chamber brings the cone to the same 70 Hz: V = Vas / ((70 / Fs)² − 1) = 43.6 of the 60 L.
    expect(metrics.chambers).toEqual({ rear: 43.6, front: 16.4 })
    // All of it leaves by the port: p = ρωU / 2πr, of which 300 W make √300 times as much as 1 W.
    const speeds = spl.map((level, i) => {
      // At 1 m the formula shortens to p = ρfU, as ω / 2π is f. The level gives an effective
      // pressure, so √2 in the next line makes the speed a peak value, like the one in the reply.
      const flow = (20e-6 * 10 ** (level / 20)) / (1.204 * frequencies[i])
      return (Math.SQRT2 * flow * Math.sqrt(300)) / (Math.PI * 0.05 ** 2)
    })
    const { velocity = 0, note } = metrics.portRecommendation ?? {}
    expect(velocity / Math.max(...speeds)).toBeCloseTo(1, 1)
    expect(note).toContain('is heard')
  })

  test('a divider decides the chambers of a bandpass box, and the shell has to hold both', () => {
    const divided = (type: BoxType, volume: number, volumeBeyondDivider: number) =>
      simulate(exampleDesign({ box: { type, volume, volumeBeyondDivider }, options: { damping: 'none' } }))
    const { metrics, volumeWarning } = divided('bandpass', 22, 38)
    // The volume of the box is the sum of both sides of the divider, 22 + 38 = 60 L.
    expect(metrics).toMatchObject({ boxVolume: 60, chambers: { rear: 22, front: 38 } })
    // L = c²S / (ω²V) = 171 mm, less 0.85 r at the flush end and about 0.8 r at the other: 113 to 118 mm.
    expect(metrics.portRecommendation?.length).toBeCloseTo(11.5, 0)
    expect(volumeWarning).toBe('')
    expect(divided('ported', 100, 100).volumeWarning).toContain('holds 64.5 L inside, less than the 200.0 L')
  })

  test('a transmission line is a quarter wave long at its tuning, and holds the whole volume', () => {
    const design = { box: { type: 'transmission' }, options: { damping: 'none' } } as const
    const { length = 0, area = 0 } = figures(design).line ?? {}
    // c / 4f = 204 cm, of which the air before the mouth makes up 0.85 radii.
    expect(length + 0.85 * Math.sqrt(area / Math.PI)).toBeCloseTo(34300 / 4 / 42, -1)
    // cm times cm² is cm³, and 1000 of them make a litre.
    expect((length * area) / 1000).toBeCloseTo(60, 0)
  })

  test('a chain is simulated whatever the box type says', () => {
    const internal = { segments: [chamber(10), duct(600, 80, 80, 'light')] }
    const [as, is] = (['sealed', 'network'] as const).map(type =>
      simulate(exampleDesign({ box: { type, internal } })),
    )
    expect(as).toEqual(is)
    // The volume is that of the chain and not the 60 L of the box: a chamber of 10 L and a duct of
    // 60 cm × 80 cm² = 4.8 L.
    expect(as.metrics).toMatchObject({ boxType: 'network', boxVolume: 14.8 })
  })

  test('a horn before the cone leaves the vented box behind it with its port', () => {
    const horn = figures({ box: { internal: { frontSegments: [duct(500, 400, 900)] } } })
    // The same length as without the horn shows that the chamber behind the cone is still tuned by
    // itself.
    expect(horn.portRecommendation).toMatchObject({
      diameter: 7,
      length: figures({}).portRecommendation?.length,
    })
  })
})

describe('a design that cannot be computed', () => {
  // The first column is a piece of the message that has to appear. Both rows without room fail on
  // width: two walls of 180 mm exceed 350 mm, and a taper of 45° over a depth of 400 mm takes away
  // more than the whole back.
  test.each<[string, Parameters<typeof exampleDesign>[0]]>([
    ['Fs', { driver: { Fs: 0 } }],
    ['Vas', { driver: { Vas: -3 } }],
    ['Sd', { driver: { Sd: 0 } }],
    ['Xmax', { driver: { Xmax: 0 } }],
    ['SPL 1W/1m', { driver: { SPL_1W: 0 } }],
    ['Port Diameter', { port: { diameter: 0 } }],
    ['Tuning Fb', { box: { tuningFreq: 0 } }],
    ['Width (W)', { options: { W: 0 } }],
    ['no room', { options: { wallThick: 180 } }],
    ['no room', { options: { taperDeg: 45 } }],
    ['Duct 2: length', { box: { internal: { segments: [chamber(10), duct(0, 80)] } } }],
    ['path is empty', { box: { type: 'network' } }],
    ['Both sides', { box: { internal: { segments: [chamber(10)], frontSegments: [chamber(5)] } } }],
  ])('is refused with a text that names %s', (name, changes) => {
    const attempt = () => simulate(exampleDesign(changes))
    expect(attempt).toThrow(name)
    // A refusal carries status 200 and not an error code, and that is fixed here along with its
    // text.
    expect(attempt).toThrow(expect.objectContaining({ status: 200 }))
  })

  // The same empty tuning and diameter are refused above, where the box has a port; a sealed one
  // needs neither.
  test('a value that is not needed may be empty', () => {
    expect(
      figures({ box: { type: 'sealed', tuningFreq: 0 }, port: { diameter: 0, count: 0 } }).f3,
    ).toBeGreaterThan(0)
  })
})

test('absurd input gives finite numbers or a refusal', () => {
  // The extremes are there for their squares: that of 1e300 overflows to infinity and that of
  // 1e-300 becomes 0, which then divides something.
  const absurd = [0, 1e-300, 1e-6, 0.01, 0.3, 1, 30, 1000, 1e5, 1e9, 1e300, -1]
  // A small generator of repeatable random numbers (Park and Miller).
  let seed = 1
  // The seed stays between 1 and 2147483646, so the result lies strictly between 0 and 1 and
  // `pick` can't run past its list. The product stays below 2^53 and is therefore exact. Every
  // draw moves the sequence on: one more or less anywhere changes all designs after it.
  const random = () => {
    seed = (seed * 48271) % 2147483647
    return seed / 2147483647
  }
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]
  /** Some of the record's numbers, replaced by absurd ones or by themselves, stretched. */
  const shaken = <Record extends object>(record: Record): Record =>
    Object.fromEntries(
      Object.entries(record).map(([name, value]) => {
        if (typeof value !== 'number' || random() < 0.8) return [name, value]
        // Of the numbers, about 4% become absurd and 16% are stretched by a factor between 0.001
        // and 1000. Most stay as they are, so that a good part of the designs can still be
        // computed.
        return [name, random() < 0.2 ? pick(absurd) : value * 10 ** (random() * 6 - 3)]
      }),
    ) as Record
  // None to three parts for one side of the cone. Empty lists and chains on both sides at once are
  // meant to occur.
  const segments = () =>
    Array.from({ length: Math.floor(random() * 4) }, () =>
      shaken(random() < 0.5 ? chamber(10) : duct(500, 100, 50, pick(['none', 'light', 'medium', 'heavy']))),
    )

  let computed = 0
  for (let i = 0; i < 1500; i++) {
    const { driver, box, port, options } = exampleDesign()
    const type = pick(['sealed', 'ported', 'bandpass', 'transmission', 'network'] as const)
    const alignment = pick(['butterworth', 'bessel', 'chebyshev', 'qb3', 'c4'] as const)
    const internal = random() < 0.4 ? { segments: segments(), frontSegments: segments() } : undefined
    const damping = pick(['none', 'foam', 'wool'] as const)
    // Type, alignment, filling and chain are set after the shaken values, so they remain valid
    // choices and only numbers go astray.
    const request = {
      driver: shaken<DriverParams>(driver),
      box: { ...shaken(box), type, alignment, internal },
      port: shaken({ ...port, ...(random() < 0.3 ? { lengthMm: 100 } : {}) }),
      options: { ...shaken(options), damping },
    }
    try {
      const result = simulate(request)
      computed++
      // Used as a walk through every nested value; the text itself is dropped. Without the check,
      // JSON would turn NaN and infinity into null and hide them.
      JSON.stringify(result, (name, value) => {
        if (typeof value === 'number' && !Number.isFinite(value)) {
          throw new Error(`${name} is ${value} in ${JSON.stringify(request)}`)
        }
        return value
      })
    } catch (error) {
      // Only a refusal is an accepted way out. The error thrown above for a number that isn't
      // finite also lands here and is passed on, with the request that caused it.
      if (!(error instanceof Refusal)) throw error
    }
  }
  // Guards the test itself: if nearly every design were refused, the check for finite numbers
  // would pass without having seen anything.
  expect(computed).toBeGreaterThan(200)
})
