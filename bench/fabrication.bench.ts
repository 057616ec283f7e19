/*
 * Times what is made from one box: its geometry model, wall drawings, panel sheets, bill of
 * materials and presentation sheet, and then the import of a large synthetic DXF file. The inputs
 * are built once, outside the timed work, so each figure covers the conversion alone.
 */
import * as v from 'valibot'
import { summarizeDXFImport } from '../app/drawings/dxf-import/import-summary'
import { buildGeometryModel } from '../app/drawings/geometry/present-geometry'
import { newDriverGroup } from '../app/multiway/groups/driver-groups'
import { BomRequest } from '../contract/bom'
import { EXAMPLE_BOXES } from '../core/geometry/shell/example-boxes'
import { sizeText } from '../core/geometry/shell/panels'
import { wallOutlines } from '../core/geometry/shell/views'
import { billOfMaterials } from '../server/bom/bill-of-materials'
import { panelSheet } from '../server/cad/panel-sheet'
import { examplePresentation, figuresOf } from '../server/cad/presentation/example-presentation'
import { presentationSheet } from '../server/cad/presentation/presentation-sheet'
import { jointedPanels } from '../server/cad/shell/jointed-panels'
import { requestedShell } from '../server/cad/shell/requested-shell'
import { wallsAsDxf, wallsAsSvg } from '../server/cad/shell/wall-drawing'
import { measure } from './measure'

// The geometry model asks the form for the project's name; here there is none.
Object.assign(globalThis, { document: { getElementById: () => null } })

/** The shape with the most panels and bevels. */
const box = EXAMPLE_BOXES['nose on a wedge']
const figures = figuresOf(box)
/**
 * Three groups of four drivers each make the 12 of the first measurement's name.
 */
const groups = ['Low', 'Mid', 'High'].map(label => ({ ...newDriverGroup(label), quantity: 4 }))
/**
 * Parsed here once, so the time of the bill leaves out the validation of its request.
 */
const bill = v.parse(BomRequest, { ...figures, wallT: box.T, braceCount: 3, dividerPresent: true })
const presentation = examplePresentation(box)
/**
 * Each entry is one vertex, group code 10 with its x and group code 20 with its y. x climbs from 0
 * to about 400.8 while y runs from 0 to 600 again and again. These lines end in CR LF and those
 * around them in LF alone, so the importer meets both.
 */
const corners = Array.from(
  { length: 200_000 },
  (_, i) => ` 10\r\n${(i / 499).toFixed(3)}\r\n 20\r\n${(i % 601).toFixed(1)}\r\n`,
)
const largeFile = `0\nSECTION\n2\nENTITIES\n0\nLWPOLYLINE\n${corners.join('')}0\nENDSEC\n`

measure('geometry model and cut list, 12 drivers (under 1 ms)', () =>
  buildGeometryModel({ box, mwOn: true, groups }).panels.map(panel => sizeText(panel, Math.round)),
)
// The shell and its outlines are worked out anew in every round, so the figure covers the way from
// the request to the finished text.
measure('overlay (under 2 ms)', () => wallsAsSvg(wallOutlines(requestedShell(figures), 'plan')))
measure("a view's DXF (under 2 ms)", () => wallsAsDxf(wallOutlines(requestedShell(figures), 'plan')))
for (const joint of ['dado', 'dovetail'] as const) {
  measure(`shell panels' DXF, ${joint} (under 2 ms)`, () =>
    panelSheet(jointedPanels(requestedShell(figures), joint)),
  )
}
measure('bill of materials (under 5 ms)', () => billOfMaterials(bill))
measure('presentation sheet', () => presentationSheet(presentation))
measure('reference loop: the large file split into lines', () => largeFile.split('\n'))
// The text is plain ASCII, so its length in characters is also its size in bytes.
measure(`import of ${(largeFile.length / 1e6).toFixed(1)} MB (under 500 ms)`, () =>
  summarizeDXFImport(largeFile),
)
