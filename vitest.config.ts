import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    projects: [
      { test: { name: 'arithmetic', include: ['{app,server,contract}/**/*.test.ts', 'test/*.test.ts'] } },
      {
        test: {
          name: 'window',
          include: ['test/window/**/*.test.ts'],
          globalSetup: 'test/window/workstation.ts',
          testTimeout: 30_000,
          hookTimeout: 60_000,
          // One browser and eight cores: more files at once only make each other wait.
          maxWorkers: 4,
        },
      },
    ],
  },
})
