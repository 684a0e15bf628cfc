import { useStoreValue } from '@foundation/Store';
import { createContext, useContext } from 'react';
import type { Frame } from './Frame';
import type { MainFrameState } from './MainFrameState';

/** The main frame, for the components that make it up. Editors use the hooks of `workbench/` instead. */
export interface MainFrameAccess {
  frame: Frame;
}

export const MainFrameContext = createContext<MainFrameAccess | null>(null);

export function useMainFrame(): MainFrameAccess {
  const access = useContext(MainFrameContext);
  if (!access) throw new Error('This component only works inside of the main frame.');
  return access;
}

/** Re-renders when the selected state changes. */
export const useMainFrameState = <Value>(select: (state: MainFrameState) => Value): Value =>
  useStoreValue(useMainFrame().frame.store, select);
