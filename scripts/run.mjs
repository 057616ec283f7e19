// Read by any Node.js, however old, so in its syntax and without an import: the rest is read once the version is right.
const [major, minor] = process.versions.node.split('.').map(Number)
if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) {
  import('./commands.mjs')
} else {
  console.error(`Quorsel Studio needs Node.js 20.19, 22.12 or newer; this is ${process.versions.node}.`)
  process.exit(1)
}
