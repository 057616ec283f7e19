const TYPES = [{ description: 'Quorsel Studio Project', accept: { 'application/json': ['.json'] } }]

interface PickerOptions {
  suggestedName?: string
  types: typeof TYPES
}

declare global {
  /** Not every browser offers them: saving is a download then, and opening goes through a file input. */
  interface Window {
    showSaveFilePicker?(options: PickerOptions): Promise<FileSystemFileHandle>
    showOpenFilePicker?(options: PickerOptions): Promise<FileSystemFileHandle[]>
  }
}

/** A picker's answer; undefined when the user closed it. */
async function unlessCancelled<T>(answer: Promise<T>): Promise<T | undefined> {
  try {
    return await answer
  } catch (error) {
    if ((error as Error).name === 'AbortError') return undefined
    throw error
  }
}

export const canPickSaveFile = () => window.showSaveFilePicker !== undefined
export const canPickOpenFile = () => window.showOpenFilePicker !== undefined

export const pickSaveFile = (suggestedName: string) =>
  unlessCancelled(window.showSaveFilePicker!({ suggestedName, types: TYPES }))

export const pickOpenFile = async () =>
  (await unlessCancelled(window.showOpenFilePicker!({ types: TYPES })))?.[0]

/** Replaces the file's content. The old one stays until everything is written. */
export async function writeFile(file: FileSystemFileHandle, text: string): Promise<void> {
  const content = await file.createWritable()
  await content.write(text)
  await content.close()
}
