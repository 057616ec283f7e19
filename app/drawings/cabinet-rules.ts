// What the form's choices mean for every picture of the cabinet.

export const braceCount = (bracing: string) =>
  bracing === 'none' ? 0 : bracing === 'double' || bracing === 'perimeter' ? 2 : 1
