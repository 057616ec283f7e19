/** What a held pointer does, from the press that began it until the release. The camera stands still meanwhile. */
export interface Gesture {
  /** Whether it was a click after all when the pointer hardly moved. */
  mayBeClick: boolean
  move(pointer: PointerEvent): void
  end(): void
}
