import { writeFileSync } from 'node:fs'

export const COUNT_FILE = 'dist/test-count.json'

/**
 * Counts for the last line of `npm test`. A test is not all that can fail: so can a hook, a file that doesn't load, and
 * what nobody waits for any more.
 */
export default class TestCount {
  onTestRunEnd(files, unhandledErrors) {
    const tests = files.flatMap(({ children }) => [...children.allTests()])
    const suites = files.flatMap(file => [file, ...file.children.allSuites()])
    const inState = state => tests.filter(test => test.result().state === state).length
    const beside = suites.filter(suite => suite.errors().length).length + unhandledErrors.length
    writeFileSync(
      COUNT_FILE,
      JSON.stringify({ passed: inState('passed'), failed: inState('failed') + beside }),
    )
  }
}
