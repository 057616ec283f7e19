export type ShellPanelId =
  'top' | 'bottom' | 'left' | 'right' | 'front' | 'back' | 'left-cheek' | 'right-cheek'

/** The outer face of a panel, mm. Sizes are shown in the order of their keys. */
export type PanelShape =
  | { shape: 'rectangle'; dimensions_mm: Partial<Record<'width' | 'height' | 'depth', number>> }
  | { shape: 'trapezoid'; dimensions_mm: { height_front: number; height_back: number; depth: number } }
  | { shape: 'trapezoid'; dimensions_mm: { width_front: number; width_back: number; depth: number } }
  /** Top and bottom of a box with a nose: they reach their full width `nose_depth` behind the tip. */
  | {
      shape: 'polygon'
      dimensions_mm: { width_front: number; width_back: number; depth: number; nose_depth: number }
    }

/** One panel of the cabinet's outer shell. */
export type ShellPanel = {
  id: ShellPanelId
  name: string
  type: 'top' | 'bottom' | 'side' | 'front' | 'back' | 'cheek'
  /** A label; nothing is looked up by it. */
  material: string
  thickness_mm: number
} & PanelShape
