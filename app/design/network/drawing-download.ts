import { tr } from '../../shell/i18n/tr'
import { dl, toast } from '../../shell/page-helpers'
import { posting, reach, reasonIn } from '../../shell/server/design-server'
import { emptySize } from '../box-dims'

/** Posts a record to the design server and saves its drawing as `file`; a notice says `done` or what went wrong. */
export async function downloadDrawing(
  path: string,
  record: unknown,
  file: string,
  done: string,
): Promise<void> {
  if (await saveDrawing(path, posting(record), file)) toast(done)
}

/**
 * Saves a drawing of the design server, by default under the server's name for it, and tells whether it came. A
 * failure is shown as a notice; following a link instead would replace the unsaved design with the error.
 */
export async function saveDrawing(path: string, request?: RequestInit, file?: string): Promise<boolean> {
  const missing = emptySize()
  if (missing) {
    toast(missing)
    return false
  }
  try {
    const response = await reach(path, request)
    if (response.ok) dl(await response.blob(), file ?? nameOf(response))
    else toast((await reasonIn(response)) || 'Export gagal')
    return response.ok
  } catch {
    toast(tr('export_failed_no_response'))
    return false
  }
}

const nameOf = ({ headers }: Response) =>
  /filename="(.+)"/.exec(headers.get('content-disposition') ?? '')?.[1] ?? 'quorsel.dxf'
