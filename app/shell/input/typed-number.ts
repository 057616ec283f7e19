/** The minus of other keyboards, and the dashes that documents have in its place. */
const MINUS = /[\u2010-\u2015\u2212\ufe63\uff0d]/g

/** Without an exponent: the E lies beside the 3 and the 4. */
const NUMBER = /^[+-]?(\d+\.?\d*|\.\d+)$/

export const withPlainSigns = (text: string) => text.replace(',', '.').replace(MINUS, '-')

/** With a comma or a point. A text that holds any other sign than those of a number is none. */
export function typedNumber(text: string): number | undefined {
  const number = withPlainSigns(text.trim())
  return NUMBER.test(number) ? Number(number) : undefined
}
