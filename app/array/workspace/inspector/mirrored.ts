/** A copy on the other side of the centre line, with these numbers of opposite sign. */
export function mirrored<Key extends string, Item extends { name: string } & { [key in Key]: number }>(
  item: Item,
  ...keys: Key[]
): Item {
  const copy = structuredClone(item)
  // 0 − 0 is 0, where −0 would be another number.
  const opposite = keys.map(key => [key, 0 - item[key]])
  return Object.assign(copy, Object.fromEntries(opposite), { name: `${item.name} (cermin)` })
}
