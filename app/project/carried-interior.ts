import { type DesignElement, isOfSingleCabinet } from '../../contract/design-element'
import type { ProjectFile } from './project-file'

/** The three lists in which a project keeps the cabinet's interior. */
export interface Interior {
  elements: DesignElement[]
  singleModeSnapshot?: DesignElement[] | null
  autoDividers: DesignElement[]
}

/**
 * The opened file's interior, for a window whose designer failed to load: a save must not empty the file. The mode can
 * still be switched, so the single cabinet's parts change lists as they would in the designer.
 */
export function carriedInterior(
  { designerElements, multiWay }: Partial<ProjectFile>,
  isMultiWay: boolean,
): Interior {
  const elements = designerElements ?? []
  const { enabled, singleModeSnapshot } = multiWay ?? {}
  const autoDividers = multiWay?.autoDividers ?? []
  const others = elements.filter(element => !isOfSingleCabinet(element))
  if (isMultiWay && !enabled) {
    return { elements: others, singleModeSnapshot: elements.filter(isOfSingleCabinet), autoDividers }
  }
  if (!isMultiWay && enabled && singleModeSnapshot)
    return { elements: [...others, ...singleModeSnapshot], autoDividers }
  return { elements, singleModeSnapshot, autoDividers }
}
