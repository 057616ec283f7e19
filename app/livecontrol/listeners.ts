export type Listener<News> = (news: News) => void

/** Each listener is held once, and hears in the order of subscribing. */
export class Listeners<News> extends Set<Listener<News>> {
  /** Returns what removes the listener again. */
  readonly subscribe = (listener: Listener<News>): (() => void) => {
    this.add(listener)
    return () => void this.delete(listener)
  }

  tell(news: News): void {
    for (const listener of this) listener(news)
  }
}
