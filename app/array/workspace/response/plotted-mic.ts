import { P } from '../project-store'
import { selection } from '../selection'

/** The microphone that the response card shows; undefined in a project without one. */
export const plottedMic = () => P.mic.find(({ id }) => id === selection.selMic)
