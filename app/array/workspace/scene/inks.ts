import { Color } from 'three'
import { cssVar } from '../../../shell/css-var'
import { redraw } from '../redraw'
import './colours.css'

const root = document.documentElement

const ink = (variable: string) => ({ variable, color: new Color(cssVar(variable)) })
const inks = {
  background: ink('--bg1'),
  /** Room, floor and grid. */
  line: ink('--border2'),
  rig: ink('--t3'),
  /** Tiers, outlines and whatever is selected. */
  mark: ink('--venue-mark'),
  ray: ink('--venue-ray'),
}

/** A colour of the theme. Materials share the object itself, so a change of theme reaches all of them. */
export const themeColour = (name: keyof typeof inks) => inks[name].color

new MutationObserver(() => {
  for (const { variable, color } of Object.values(inks)) color.set(cssVar(variable))
  redraw.requestRender()
}).observe(root, { attributeFilter: ['data-theme'] })
