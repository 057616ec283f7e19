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

/** Null when the file is gone. */
async function textIn(file: FileSystemFileHandle): Promise<string | null> {
  try {
    return await (await file.getFile()).text()
  } catch (error) {
    if ((error as Error).name === 'NotFoundError') return null
    throw error
  }
}

/**
 * Replaces the file's content, and says whether `mayReplace` agreed to that. The old one stays until everything is
 * written.
 */
export async function writeFile(
  file: FileSystemFileHandle,
  text: string,
  mayReplace: (present: string) => boolean = () => true,
): Promise<boolean> {
  // It may need the browser's permission, which isn't given any more once a question has taken some seconds.
  const content = await file.createWritable()
  const present = await textIn(file)
  if (present !== null && !mayReplace(present)) {
    await content.abort()
    return false
  }
  await content.write(text)
  await content.close()
  return true
}
