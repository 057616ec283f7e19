/** The picker is emptied, so that the same file can be picked again. */
export function takePickedFile(picker: HTMLInputElement): File | undefined {
  const file = picker.files?.[0]
  picker.value = ''
  return file
}

/** Hands on each file that is picked. */
export function onFilePicked(pickerId: string, take: (file: File) => void): void {
  const picker = document.getElementById(pickerId) as HTMLInputElement | null
  picker?.addEventListener('change', () => {
    const file = takePickedFile(picker)
    if (file) take(file)
  })
}
