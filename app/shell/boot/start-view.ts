/** The view on which start-up ends. A new project begins in the Designer. */
export const startView = { name: 'array' }
