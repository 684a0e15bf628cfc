import { useOnWindowResize } from '@foundation/hooks/useOnWindowResize';
import { getPageWidth } from '@foundation/window/pageWidth';
import { createContext, useContext, useState } from 'react';
import { PortalContainerContext } from './PortalContainerContext';

export type WindowSize = 'small' | 'medium' | 'large' | 'xlarge';

export interface WindowSizeInfo {
  windowSize: WindowSize;
  /** The "small" class. */
  isMobile: boolean;
  /** The "medium" class. */
  isMediumScreen: boolean;
  isLandscape: boolean;
}

const infoOf = (windowSize: WindowSize, isLandscape: boolean): WindowSizeInfo => ({
  windowSize,
  isMobile: windowSize === 'small',
  isMediumScreen: windowSize === 'medium',
  isLandscape,
});

/** One shared object per size class and orientation, so that sizes can be compared by identity. */
const infos = Object.fromEntries(
  (['small', 'medium', 'large', 'xlarge'] as const).map((size) => [
    size,
    { landscape: infoOf(size, true), portrait: infoOf(size, false) },
  ]),
) as Record<WindowSize, Record<'landscape' | 'portrait', WindowSizeInfo>>;

function getSizeClass(width: number, height: number): WindowSize {
  if (width < 600 || height < 500) return 'small';
  if (width < 1150) return 'medium';
  return width < 1800 ? 'large' : 'xlarge';
}

export const getWindowSizeInfo = (width: number, height: number): WindowSizeInfo =>
  infos[getSizeClass(width, height)][width > height ? 'landscape' : 'portrait'];

const measureRealWindow = () =>
  typeof window === 'undefined'
    ? infos.medium.landscape
    : getWindowSizeInfo(getPageWidth(), window.innerHeight);

/** The size that a provider above fixes; null measures the real window. */
export const FixedWindowSizeContext = createContext<WindowSizeInfo | null>(null);

/** The size class and orientation of the window, or of the pane that the component is shown in. */
export function useWindowSize(): WindowSizeInfo {
  const fixedInfo = useContext(FixedWindowSizeContext);
  const popOut = useContext(PortalContainerContext)?.ownerDocument.defaultView;
  const [realInfo, setRealInfo] = useState(measureRealWindow);
  useOnWindowResize(() => setRealInfo(measureRealWindow));
  if (fixedInfo) return fixedInfo;
  // Content in another window is re-rendered by its host when that window is resized.
  return popOut && popOut !== window ? getWindowSizeInfo(popOut.innerWidth, popOut.innerHeight) : realInfo;
}
