/** 0 for left and top, 0.5 for center, 1 for right and bottom. */
export function getAlignmentFactor(alignment: string | undefined): number {
  if (alignment === 'center') return 0.5;
  return alignment === 'right' || alignment === 'bottom' ? 1 : 0;
}

/**
 * The anchor that keeps a text to its side of a box, when it is placed on the center of that box. The text begins on a
 * whole pixel of the box: between two of them, its letters would be blurred.
 */
export const getAnchorInBox = (alignment: string, boxWidth: number, textWidth: number): number =>
  textWidth > 0
    ? (boxWidth / 2 - Math.round((boxWidth - textWidth) * getAlignmentFactor(alignment))) / textWidth
    : 0.5;
