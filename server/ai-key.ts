import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Refusal } from './refusal'

/**
 * Keeps the AI provider's key: encrypted in `data/settings.json`, with the secret that opens it in a folder of its
 * own. Both files are readable by their owner only.
 */
export class AiKey {
  private readonly file: string
  private readonly secretFile: string
  /** Changes wait for each other: two at once would each make a secret, and one key would be lost. */
  private lastChange: Promise<void> = Promise.resolve()

  constructor(folders: { data: string; secrets: string }) {
    this.file = join(folders.data, 'settings.json')
    this.secretFile = join(folders.secrets, 'secret')
  }

  /** The key, or undefined when none is stored or the file can't be opened with this machine's secret. */
  async read(): Promise<string | undefined> {
    try {
      const { aiKey } = JSON.parse(await readFile(this.file, 'utf8'))
      const [iv, tag, text] = String(aiKey)
        .split('.')
        .map(part => Buffer.from(part, 'base64'))
      const decipher = createDecipheriv('aes-256-gcm', await readFile(this.secretFile), iv).setAuthTag(tag)
      return Buffer.concat([decipher.update(text), decipher.final()]).toString('utf8') || undefined
    } catch {
      return undefined
    }
  }

  store(key: string): Promise<void> {
    return this.inTurn(() => this.encrypt(key))
  }

  forget(): Promise<void> {
    return this.inTurn(() => writePrivately(this.file, '{}'))
  }

  private inTurn(change: () => Promise<void>): Promise<void> {
    const done = this.lastChange.then(change)
    this.lastChange = done.catch(() => {})
    return done
  }

  private async encrypt(key: string): Promise<void> {
    const iv = randomBytes(12)
    const cipher = createCipheriv('aes-256-gcm', await this.secret(), iv)
    const text = Buffer.concat([cipher.update(key, 'utf8'), cipher.final()])
    const aiKey = [iv, cipher.getAuthTag(), text].map(part => part.toString('base64')).join('.')
    await writePrivately(this.file, JSON.stringify({ aiKey }))
  }

  private async secret(): Promise<Buffer> {
    const known = await readFile(this.secretFile).catch(() => undefined)
    if (known?.length === 32) return known
    const made = randomBytes(32)
    await writePrivately(this.secretFile, made)
    return made
  }
}

/** Writes beside the file and renames, so that a crash leaves the old content or the new, never half of it. */
async function writePrivately(file: string, content: string | Buffer): Promise<void> {
  const folder = dirname(file)
  try {
    await mkdir(folder, { recursive: true, mode: 0o700 })
    await writeFile(`${file}.new`, content, { mode: 0o600 })
    await rename(`${file}.new`, file)
  } catch (error) {
    // "ENOSPC: no space left on device, write"
    const [reason] = (error as Error).message.split(',')
    const id = `Folder ${folder} tidak dapat ditulisi (${reason}).`
    throw new Refusal({ id, en: `The folder ${folder} can't be written to (${reason}).` }, 500)
  }
}
