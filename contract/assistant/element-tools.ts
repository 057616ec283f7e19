/*
 * Describes the tools that add, delete and change interior elements of the cabinet, and checks
 * their arguments for little more than their kind. `geometry` and the role text are shared by
 * adding and updating, so both tell the model the same. Values under `unchecked` pass whatever
 * their kind, and the tool judges them.
 */
import * as v from 'valibot'
import { ET } from '../design-element'
import {
  aNumber,
  aText,
  choice,
  figure,
  flag,
  list,
  needed,
  neededList,
  text,
  unchecked,
} from './argument-kinds'
import { changing } from './tool'

/**
 * Offered to the model as the enum of `elementType`, which still lets other values through to the
 * tool.
 */
export const ADDABLE_KINDS = [
  ET.H_BRACE,
  ET.V_SHELF,
  ET.PORT,
  ET.TERMINAL,
  ET.DAMPING,
  ET.REFLECTOR,
  ET.HARDWARE,
] as const

/**
 * Adding checks that a role is text, updating lets any value through; both only offer these two
 * names and don't enforce them.
 */
const ROLES = ['structural', 'acoustic_divider']
const ROLE =
  'v_shelf only. An acoustic_divider splits the air into chambers, and so changes the simulated volume. For the single driver that takes exactly one divider, no h_brace, and a chamber that the user has chosen in the Designer for the driver and each port: until then get_design_state has box.chamberError.'

/** An id that is sent as text finds nothing, and is reported so. */
const anId = v.pipe(
  v.unknown(),
  v.check(sent => v.is(aNumber, sent) || v.is(aText, sent), 'ids harus berisi id elemen (angka).'),
  v.metadata({ type: 'integer' }),
)
/**
 * Takes any value: "12" reaches the tool as text, an absent id as null. The entries of `ids` are
 * held to `anId` instead, which refuses what is neither number nor text.
 */
const id = needed(unchecked({ type: 'integer' }, "The element's id from get_designer_layout."), null)

/**
 * Shares, not lengths: in an inner width of 400 mm, spanNxStart 0.25 and spanNxEnd 0.75 reach from
 * 100 to 300 mm. Their order counts too, since `EDITABLE_FIELDS` spreads them first and sets the
 * order of the reply.
 */
const geometry = {
  nx: figure('Share of the inner width from the left wall, 0 to 1.'),
  ny: figure('Share of the inner height from the floor, 0 to 1.'),
  nz: figure('Share of the inner depth from the baffle, 0 to 1.'),
  spanNxStart: figure("A panel's left edge, share of the width, 0 to 1. Not for a lateral v_shelf."),
  spanNxEnd: figure('Its right edge, 0 to 1.'),
  spanNzStart: figure("A panel's front edge, share of the depth, 0 to 1. Not for a transverse v_shelf."),
  spanNzEnd: figure('Its rear edge, 0 to 1.'),
  spanNyStart: figure("A v_shelf's lower edge, share of the height, 0 to 1."),
  spanNyEnd: figure('Its upper edge, 0 to 1.'),
  angleDeg: figure('Turn of a lateral v_shelf about its centre, degrees, clockwise in plan.'),
}

/** What `update_designer_element` writes, in the order of its reply. */
export const EDITABLE_FIELDS = {
  ...geometry,
  role: unchecked({ type: 'string', enum: ROLES }, ROLE),
  label: text('A new name, not blank.'),
  notDriverHole: flag("True when a v_shelf's hole is not meant for a driver: silences holeMismatchWarnings."),
}

const PROTECTED = 'The driver and the markers of driver groups and ducts are out of reach.'

/**
 * An `ids` that is no list reads as [], while a single bad entry, such as {}, fails the check.
 * `confirmAngleChange` and `dryRun` stay outside `EDITABLE_FIELDS` because they steer the update
 * and are not written to the element.
 */
export const ELEMENT_TOOLS = {
  add_designer_element: changing(
    'Adds an interior element and tells its id. Spans and angle count for a v_shelf only. A panel that would lie on another of its kind is moved on.',
    {
      elementType: needed(
        unchecked(
          { type: 'string', enum: ADDABLE_KINDS },
          'h_brace is a level plate at ny, v_shelf an upright panel. A port only marks a place: set_port sizes it.',
        ),
        '',
      ),
      axis: choice(
        ['lateral', 'transverse'],
        'v_shelf only: lateral (the default) stands at nx and splits left from right, transverse stands at nz and splits front from back.',
      ),
      role: choice(ROLES, ROLE),
      kind: choice(['handle', 'rigging', 'corner', 'caster'], 'hardware only.'),
      ...geometry,
    },
  ),
  delete_designer_element: changing(`Deletes one interior element. ${PROTECTED}`, { id }),
  delete_designer_elements: changing(`Deletes several interior elements. ${PROTECTED}`, {
    ids: neededList(list(anId, 'Ids from get_designer_layout, at least one.')),
  }),
  update_designer_element: changing(`Changes the given fields of one interior element. ${PROTECTED}`, {
    id,
    ...EDITABLE_FIELDS,
    confirmAngleChange: flag(
      'Must be true to change angleDeg. Only when the user has asked for another angle.',
    ),
    dryRun: flag('True changes nothing and lists the layout warnings that the change would leave.'),
  }),
}
