/** 1 when version `a` is newer than `b`, −1 when older, 0 when equal. Part by part: 2.0.10 is newer than 2.0.3. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [a, b].map(version => version.split('.').map(part => Number(part) || 0))
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const difference = (left[i] ?? 0) - (right[i] ?? 0)
    if (difference) return Math.sign(difference)
  }
  return 0
}
