import { Color, CubeTexture, DataTexture, PMREMGenerator, Vector3 } from 'three'

// What the surfaces mirror: a pale dome with a white soft box overhead, blurred once for each degree of roughness.
// The library would bake that on the graphics card, with five shaders of its own and never under 256 px: two seconds
// of a software renderer. In so plain a room only the soft box has to be summed.

const DOME = new Color(0xf4f4f0)
const SOFT_BOX = { side: 30, height: 35, patchesAcross: 12 }

/** px of a face at the sharpest level. Every surface is rough, so few do. */
const SIZE = 32
const ROUGHEST_LEVEL = 3
/** Even a mirror would see the room blurred by about 0.04 rad. */
const LEAST_ROUGHNESS = 0.2

/** The soft box in small squares, as the room's middle sees them. */
const PATCHES = Array.from({ length: SOFT_BOX.patchesAcross ** 2 }, (_, i) => {
  const { side, height, patchesAcross: n } = SOFT_BOX
  const [x, z] = [i % n, Math.floor(i / n)].map(k => ((k + 0.5) / n - 0.5) * side)
  const place = new Vector3(x, height, z)
  return { solidAngle: ((side / n) ** 2 * height) / place.length() ** 3, toward: place.normalize() }
})

/** For a surface of this roughness: how much of what it mirrors from a direction is the soft box, from 0 to 1. */
export function softBoxShare(roughness: number): (direction: Vector3) => number {
  // The GGX lobe for a view along the normal, by the cosine c off its axis: c / (1 + α² + (α² − 1)·c)², α = roughness².
  const alpha2 = Math.max(roughness, LEAST_ROUGHNESS) ** 4
  const [a, b] = [1 + alpha2, alpha2 - 1]
  const lobe = (c: number) => (c > 0 ? c / (a + b * c) ** 2 : 0)
  // 2π·∫₀¹ lobe(c) dc
  const whole = 2 * Math.PI * (b ? (Math.log((a + b) / a) - b / (a + b)) / b ** 2 : 1 / (2 * a * a))
  return direction => {
    let sum = 0
    for (const { toward, solidAngle } of PATCHES) sum += lobe(toward.dot(direction)) * solidAngle
    return Math.min(1, sum / whole)
  }
}

/** Where a cube map's faces look, for `u` across and `v` down from −1 to 1. */
const FACES: ((u: number, v: number) => [number, number, number])[] = [
  (u, v) => [1, -v, -u],
  (u, v) => [-1, -v, u],
  (u, v) => [u, 1, v],
  (u, v) => [u, -1, -v],
  (u, v) => [u, -v, 1],
  (u, v) => [-u, -v, -1],
]

function cubeAt(level: number): CubeTexture<DataTexture> {
  const size = SIZE >> level
  const shareFrom = softBoxShare(
    PMREMGenerator.lodToRoughness(Math.min(level, ROUGHEST_LEVEL), ROUGHEST_LEVEL),
  )
  const along = (texel: number) => (2 * texel + 1) / size - 1
  const direction = new Vector3()
  const faces = FACES.map(face => {
    const texels = new Uint8ClampedArray(4 * size * size)
    for (let i = 0; i < size * size; i++) {
      const share = shareFrom(
        direction.set(...face(along(i % size), along(Math.floor(i / size)))).normalize(),
      )
      texels.set(
        [DOME.r, DOME.g, DOME.b, 1].map(dome => 255 * (dome + share * (1 - dome))),
        4 * i,
      )
    }
    return new DataTexture(texels, size, size)
  })
  return new CubeTexture(faces)
}

/** The scene's environment, in linear light. */
export function reflections(): CubeTexture<DataTexture> {
  const map = cubeAt(0)
  // The shader takes the length of this list for the count of all levels, the first too: its last is never read.
  const mipmaps = Array.from({ length: ROUGHEST_LEVEL + 1 }, (_, i) => cubeAt(i + 1))
  return Object.assign(map, { mipmaps, generateMipmaps: false, isPMREMTexture: true, needsUpdate: true })
}
