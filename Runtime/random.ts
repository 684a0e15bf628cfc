/** A whole number from 0 to the maximum, both included. */
export const random = (maximum: number): number => randomInRange(0, maximum);
export const randomInRange = (minimum: number, maximum: number): number =>
  minimum + Math.floor(Math.random() * (maximum - minimum + 1));
export const randomFloat = (maximum: number): number => Math.random() * maximum;
export const randomFloatInRange = (minimum: number, maximum: number): number =>
  minimum + Math.random() * (maximum - minimum);
