import { type DesignElement, isOfMultiWayCabinet, isOfSingleCabinet } from '../../contract/design-element'
import type { ProjectFile } from './project-file'

/** The lists in which a project keeps the cabinet's interior: what stands in it, and what either mode puts aside. */
export interface Interior {
  elements: DesignElement[]
  singleModeSnapshot?: DesignElement[] | null
  multiModeSnapshot?: DesignElement[] | null
  autoDividers: DesignElement[]
}

/**
 * The opened file's interior, for a window whose designer failed to load: a save must not empty the file. The mode can
 * still be switched, so the parts of either cabinet change lists as they would in the designer.
 */
export function carriedInterior(
  { designerElements, multiWay }: Partial<ProjectFile>,
  isMultiWay: boolean,
): Interior {
  const elements = designerElements ?? []
  const { enabled, singleModeSnapshot, multiModeSnapshot } = multiWay ?? {}
  const autoDividers = multiWay?.autoDividers ?? []
  const others = elements.filter(element => !isOfSingleCabinet(element))
  if (isMultiWay && !enabled) {
    const returning = multiModeSnapshot ?? []
    return {
      elements: [...others, ...returning.filter(({ mwAutoDivider }) => !mwAutoDivider)],
      singleModeSnapshot: elements.filter(isOfSingleCabinet),
      autoDividers: returning.filter(({ mwAutoDivider }) => mwAutoDivider),
    }
  }
  if (!isMultiWay && enabled) {
    return {
      elements: singleModeSnapshot ? [...others, ...singleModeSnapshot] : elements,
      multiModeSnapshot: [...elements.filter(isOfMultiWayCabinet), ...autoDividers],
      autoDividers: [],
    }
  }
  return { elements, singleModeSnapshot, multiModeSnapshot, autoDividers }
}
