import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'arithmetic',
          include: ['{app,server,core,contract}/**/*.test.ts', 'test/*.test.ts'],
          // Some compare with a plain loop over everything, which takes a second, and many on a busy machine.
          testTimeout: 30_000,
        },
      },
      {
        test: {
          name: 'window',
          include: ['test/window/**/*.test.ts'],
          globalSetup: 'test/window/workstation.ts',
          // Every window draws its 3-D scene without a graphics card, which takes long while others do the same.
          testTimeout: 90_000,
          hookTimeout: 90_000,
          expect: { poll: { timeout: 15_000 } },
          sequence: { groupOrder: 1 },
          // One browser and eight cores: more files at once only make each other wait.
          maxWorkers: 4,
        },
      },
    ],
  },
})
