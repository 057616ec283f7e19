import * as v from 'valibot'

/** A number that can be computed with: JSON text can hold 1e999, which is read as infinite. */
export const number = v.pipe(v.number('should be a number'), v.finite('should be a finite number'))

/** An absent number reads as 0, like a field that the user emptied; what can't be computed with 0 is refused later. */
export const numberOrZero = v.nullish(number, 0)

export const text = v.string('should be a text')

export const flag = v.boolean('should be true or false')
