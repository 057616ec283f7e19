import { API } from '../../shell/design-server'
import { tr } from '../../shell/i18n/tr'
import { dl, toast } from '../../shell/page-helpers'

/** Asks the design server for a drawing and saves it as `file`; a notice says `done` or what went wrong. */
export async function downloadDrawing(
  path: string,
  record: unknown,
  file: string,
  done: string,
): Promise<void> {
  try {
    const response = await fetch(API + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(record),
    })
    if (!response.ok) return toast(await refusalOf(response))
    dl(await response.blob(), file)
    toast(done)
  } catch {
    toast(tr('export_failed_no_response'))
  }
}

async function refusalOf(response: Response): Promise<string> {
  const reply = await response.json().catch(() => undefined)
  return reply?.error || 'Export gagal'
}
