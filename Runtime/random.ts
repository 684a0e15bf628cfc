/** A whole number from 0 to the maximum, both included. */
export const random = (maximum: number): number => randomInRange(0, maximum);
/** Whole numbers between the limits, whichever comes first: 1 and 2 for 2.5 and 1. */
export const randomInRange = (one: number, other: number): number => {
  const minimum = Math.ceil(Math.min(one, other));
  const maximum = Math.floor(Math.max(one, other));
  return minimum + Math.floor(Math.random() * (maximum - minimum + 1));
};
export const randomFloat = (maximum: number): number => Math.random() * maximum;
export const randomFloatInRange = (minimum: number, maximum: number): number =>
  minimum + Math.random() * (maximum - minimum);
