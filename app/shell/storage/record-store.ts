// Records in the browser's database: for what is too large for its local storage, or comes from several windows at once.

type Key = IDBValidKey
/** A record after its key; undefined where there is none any more. */
export type KeyedRecord = readonly [key: Key, record: unknown]

const RECORDS = 'records'

const answerTo = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

export function recordStore(name: string) {
  const otherWindows = new BroadcastChannel(name)
  let opening: Promise<IDBDatabase> | undefined

  const forget = () => {
    opening = undefined
  }

  async function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(RECORDS)
    const database = await answerTo(request)
    // A phone may close it behind a page in the background. The next request opens it again.
    database.onclose = forget
    // Another window's code has a later form of it, and waits until this one lets go.
    database.onversionchange = () => {
      database.close()
      forget()
    }
    return database
  }

  function opened(): Promise<IDBDatabase> {
    if (!opening) {
      opening = open()
      opening.catch(forget)
    }
    return opening
  }
  // A page may end in the task that writes its first record, which can't wait for the database then.
  opened()

  async function begin(mode: IDBTransactionMode): Promise<IDBTransaction> {
    return (await opened()).transaction(RECORDS, mode)
  }

  const reading = async () => (await begin('readonly')).objectStore(RECORDS)

  /** Tells whether the records will be there at the next load. They are all written, or none. */
  async function write(...records: KeyedRecord[]): Promise<boolean> {
    try {
      const transaction = await begin('readwrite')
      const isWritten = new Promise<boolean>(resolve => {
        transaction.oncomplete = () => resolve(true)
        transaction.onabort = () => resolve(false)
      })
      const store = transaction.objectStore(RECORDS)
      for (const [key, record] of records) {
        if (record === undefined) store.delete(key)
        else store.put(record, key)
      }
      // Else it would wait for this page once more, and be undone when the page is reloaded or ended first.
      transaction.commit()
      otherWindows.postMessage(records.map(([key]) => key))
      return await isWritten
    } catch {
      return false
    }
  }

  /** One at a time, so that the page can answer its user in between. A damaged one is passed over. */
  async function read(keys: Key[]): Promise<KeyedRecord[]> {
    const records: KeyedRecord[] = []
    for (const key of keys) {
      try {
        records.push([key, await answerTo((await reading()).get(key))])
      } catch {}
    }
    return records
  }

  /** Hands over all records in the order of their keys, and from then on whatever another window writes. */
  function follow(take: (records: KeyedRecord[]) => void): void {
    let turn = reading()
      .then(store => answerTo(store.getAllKeys()))
      .catch((): Key[] => [])
      .then(read)
      .then(take)
    otherWindows.onmessage = ({ data: keys }) => {
      turn = turn.then(() => read(keys)).then(take)
    }
  }

  return { write, follow }
}
