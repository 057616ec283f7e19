/** What a subwoofer design aims at. "maxout" is the most level toward the audience. */
export type SubGoal = 'maxout' | 'cardioid' | 'arcdelay' | 'cardioidArc' | 'endfire'

/** What stays at its delay: the central subwoofers, or the TOP speakers. */
export type SubAnchor = 'firstSub' | 'top'

/** The result of one subwoofer delay design. Levels are dB SPL over the goal's frequencies. */
export interface SubComposerResult {
  goal: SubGoal
  anchor: SubAnchor
  subs: SubSetting[]
  /** Names of the TOP speakers with the anchor "top", else null. */
  topRef: string[] | null
  /** With that anchor: the TOP speaker that would need a delay, because it arrives before subwoofers without any. */
  earlyTop: { name: string; byMs: number } | null
  frontDbBefore: number
  frontDbAfter: number
  rearDbBefore: number
  rearDbAfter: number
  stageDbBefore: number
  stageDbAfter: number
  /** null where a fixed law gave the delays. */
  searchLimitMs: number | null
  hitSearchLimit: boolean
  /** false when the subwoofers were set like this before. */
  hasChanged: boolean
  optimizationRangeHz: [low: number, high: number] | null
  tunedAtHz: number | null
  spacingWarning: string | null
}

export interface SubSetting {
  name: string
  delayMs: number
  polarityInverted: boolean
  /** The share that the arc added, for the goal "cardioidArc". */
  arcDelayMs?: number
}
