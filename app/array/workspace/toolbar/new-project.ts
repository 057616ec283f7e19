/*
 * Replaces the project with the example and shows it in 3D, but only once the user has confirmed.
 */
import { commit, exampleProject, replaceProject } from '../project-store'
import { redraw } from '../redraw'

const QUESTION =
  'Mulai proyek array baru? Proyek array sekarang akan diganti contoh awal (tidak memengaruhi project kabinet utama).'

export function newProject(): void {
  if (!confirm(QUESTION)) return
  replaceProject(exampleProject())
  commit(true)
  redraw.setView('3d')
}
