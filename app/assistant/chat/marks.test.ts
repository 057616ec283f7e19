/*
 * Checks `markedLine` on whole lines, with its nested result flattened to bracketed text.
 */
import { expect, test } from 'vitest'
import { type Marked, markedLine } from './marks'

const shown = (marked: Marked): string =>
  typeof marked === 'string' ? marked : `[${marked.tag} ${marked.inner.map(shown).join('')}]`

// Strong is the outer level, so in `*a **b** c*` the em is split into three stretches.
test.each([
  ['a **b** *c* `d` **🎯**', 'a [strong b] [em c] [code d] [strong 🎯]'],
  ['**a *b* `c`**', '[strong a [em b] [code c]]'],
  ['***a***', '[strong [em a]]'],
  ['*a **b** c*', '[em a ][strong [em b]][em  c]'],
  ['**word', '**word'],
  ['**** and ``', '**** and ``'],
  ['<b>[a](http://b)</b>', '<b>[a](http://b)</b>'],
  ['', ''],
])('%s', (line, expected) => {
  expect(markedLine(line).map(shown).join('')).toBe(expected)
})
