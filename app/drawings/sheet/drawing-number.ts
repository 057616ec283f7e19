import { projectId } from '../../project/identity'

/** Five digits that follow from the project and its name, so that a drawing bears the same number on another day. */
export function dwgNoFor(projName: string): string {
  let digits = 0
  for (const character of `${projectId} ${projName}`)
    digits = (31 * digits + character.codePointAt(0)!) % 99_991
  return `QL-${String(digits).padStart(5, '0')}`
}
