/** What floors and targets can be made of. Projects store these names. */
export const surfaceNames = [
  'Concrete',
  'Metal',
  'Wood',
  'Grass',
  'Dirt',
  'Snow',
  'Carpet',
  'Water',
] as const;
export type SurfaceName = (typeof surfaceNames)[number];

export const defaultSurface: SurfaceName = 'Concrete';
