import type { WindowSizeInfo } from '../window/useWindowSize';

export const cardGap = 10;
/** Six cards of their greatest width. */
export const widestCardGrid = 1980;

/** How many cards stand side by side on the pages of the home page. */
export function getColumnsFromWindowSize({ windowSize, isLandscape }: WindowSizeInfo): number {
  if (windowSize === 'small') return isLandscape ? 4 : 2;
  return { medium: 3, large: 4, xlarge: 6 }[windowSize];
}

/** Carousels have larger cards in small windows, and show a part of the next one when there is one. */
export function getCarouselColumns(
  { windowSize, isLandscape }: WindowSizeInfo,
  itemsCount: number,
): { whole: number; shown: number } {
  const whole =
    windowSize === 'small' ? (isLandscape ? 2 : 1) : { medium: 2, large: 4, xlarge: 6 }[windowSize];
  if (itemsCount <= whole) return { whole, shown: whole };
  if (whole === 1) return { whole, shown: 1.6 };
  return { whole, shown: whole + (whole < 4 ? 0.9 : 0.25) };
}
