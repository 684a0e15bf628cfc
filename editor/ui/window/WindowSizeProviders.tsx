import type { ReactNode } from 'react';
import { FixedWindowSizeContext, getWindowSizeInfo } from './useWindowSize';

interface FixedWindowSizeProviderProps {
  /** Null until the size was measured: nothing is shown before. */
  innerWidth: number | null;
  innerHeight: number | null;
  children: ReactNode;
}

/** What is inside sees this size instead of the window's: for panes and pop-out windows. */
export function FixedWindowSizeProvider({ innerWidth, innerHeight, children }: FixedWindowSizeProviderProps) {
  if (innerWidth === null || innerHeight === null) return null;
  return (
    <FixedWindowSizeContext value={getWindowSizeInfo(innerWidth, innerHeight)}>
      {children}
    </FixedWindowSizeContext>
  );
}

/** What is inside measures the real window again: dialogs cover it, wherever they were opened. */
export const RealWindowSizeProvider = ({ children }: { children: ReactNode }) => (
  <FixedWindowSizeContext value={null}>{children}</FixedWindowSizeContext>
);
