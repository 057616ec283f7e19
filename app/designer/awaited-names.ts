/**
 * Widens the type of the shared page object by functions and a set of names that code can then use
 * through `page`; nothing here runs. The empty export makes this a module, so that the block below
 * adds to Page.
 */
export {}

declare module '../shell/page' {
  interface Page {
    applyGroupDragPosition(groupIndex: number, nx: number, ny: number, nz: number): void
    applyGroupDriverUnitDragPosition(
      groupIndex: number,
      unitIndex: number,
      nx: number,
      ny: number,
      nz: number,
    ): void
    applyGroupPortDragPosition(
      groupIndex: number,
      nx: number,
      ny: number,
      nz: number,
      portUnitIndex?: number,
    ): void
    applyGroupDuctDragPosition(groupIndex: number, segIndex: number, nx: number, ny: number, nz: number): void
    applyGroupHornDragPosition(groupIndex: number, nx: number, ny: number, nz: number): void
    renderDriverGroups(): void
    toggleMultiWayMode(): void
    __dismissedAutoDividers: Set<string>
  }
}
