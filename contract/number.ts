import * as v from 'valibot'

/** A number that can be computed with: JSON text can hold 1e999, which is read as infinite. */
export const number = v.pipe(v.number('should be a number'), v.finite('should be a finite number'))
