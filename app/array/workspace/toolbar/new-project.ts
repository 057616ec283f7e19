import { changed, exampleProject, replaceProject } from '../project-store'
import { redraw } from '../redraw'

const QUESTION =
  'Mulai proyek array baru? Proyek array sekarang akan diganti contoh awal (tidak memengaruhi project kabinet utama).'

export function newProject(): void {
  if (!confirm(QUESTION)) return
  replaceProject(exampleProject())
  changed(true)
  redraw.renderInsp()
  redraw.setView('3d')
}
