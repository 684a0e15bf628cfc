/** Matches the numbers within a margin, also inside arrays and records. */
export const near = (value: number, margin: number) => ({
  asymmetricMatch: (actual: number) => Math.abs(actual - value) <= margin,
  toAsymmetricMatcher: () => `${value} ± ${margin}`,
  toString: () => 'Near',
  $$typeof: Symbol.for('jest.asymmetricMatcher'),
});
