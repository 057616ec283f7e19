/** Runs `work` for about a second after a warm-up and prints the median and the middle 80 % in milliseconds. */
export function measure(name: string, work: () => unknown): number {
  for (const warmUntil = performance.now() + 200; performance.now() < warmUntil; ) work()
  const times: number[] = []
  for (const until = performance.now() + 1000; performance.now() < until || times.length < 5; ) {
    const start = performance.now()
    work()
    times.push(performance.now() - start)
  }
  times.sort((a, b) => a - b)
  const at = (share: number) => times[Math.floor(share * (times.length - 1))]
  const [low, median, high] = [0.1, 0.5, 0.9].map(at)
  console.log(`${name.padEnd(64)} ${median.toFixed(3)} ms  (${low.toFixed(3)} to ${high.toFixed(3)})`)
  return median
}
