/** Phones and tablets: a 3-D view spares them antialiasing and extra pixels. */
export const coarsePointer = matchMedia('(pointer: coarse)').matches
