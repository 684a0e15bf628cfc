/** 0 for left and top, 0.5 for center, 1 for right and bottom. */
export function getAlignmentFactor(alignment: string | undefined): number {
  if (alignment === 'center') return 0.5;
  return alignment === 'right' || alignment === 'bottom' ? 1 : 0;
}

/** The anchor that keeps a text to its side of a box, when it is placed on the center of that box. */
export const getAnchorInBox = (alignment: string, boxWidth: number, textWidth: number): number =>
  textWidth > 0 ? 0.5 - ((boxWidth - textWidth) * (getAlignmentFactor(alignment) - 0.5)) / textWidth : 0.5;
