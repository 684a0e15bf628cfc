/**
 * Holds two rows that several effect tables share, either as they are or spread with another
 * default.
 */
export const fadeTime = {
  name: 'fadeTime',
  type: 'number',
  value: 2,
  label: 'Fade time when the effect is enabled or disabled (seconds)',
  advanced: true,
} as const;
export const zOrder = {
  name: 'zOrder',
  type: 'number',
  value: 1000000,
  label: 'Draw above the objects of the layer with a Z order lower than',
  advanced: true,
} as const;
