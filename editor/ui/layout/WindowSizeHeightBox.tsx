/*
 * Centres its children vertically in a box whose height follows the window size.
 */
import type { ReactNode } from 'react';
import { useWindowSize, type WindowSize } from '../window/useWindowSize';

interface WindowSizeHeightBoxProps {
  /** A size without a height takes that of the next smaller one. */
  heights: Partial<Record<WindowSize, number>>;
  children: ReactNode;
}

const fromLargest: WindowSize[] = ['xlarge', 'large', 'medium', 'small'];

export function WindowSizeHeightBox({ heights, children }: WindowSizeHeightBoxProps) {
  const { windowSize } = useWindowSize();
  // With heights for small and large, a medium window takes the small one. A height of 0 counts as
  // missing, and without a match the content sets the height.
  const size = fromLargest.slice(fromLargest.indexOf(windowSize)).find((size) => heights[size]);
  return (
    <div style={{ display: 'flex', alignItems: 'center', height: size && heights[size] }}>{children}</div>
  );
}
