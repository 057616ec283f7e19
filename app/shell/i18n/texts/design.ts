import type { TextTable } from './text-table'

/** The single-driver design and the interior designer. */
export const design: TextTable = {
  designer_not_ready: { id: 'Designer belum siap', en: 'Designer is not ready yet' },
  not_simulated_yet: { id: '— (belum disimulasikan)', en: '— (not simulated yet)' },
}
