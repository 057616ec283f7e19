/** Hands on each file that is picked. The picker is emptied, so that the same file can be picked again. */
export function onFilePicked(pickerId: string, take: (file: File) => void): void {
  const picker = document.getElementById(pickerId) as HTMLInputElement | null
  picker?.addEventListener('change', () => {
    const file = picker.files?.[0]
    picker.value = ''
    if (file) take(file)
  })
}
