import { desktopModules } from '@foundation/desktopBridge';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';
import { useWindowControlsOverlayWatcher } from '@foundation/window/useWindowControlsOverlayWatcher';
import { useContext } from 'react';
import { PortalContainerContext } from './PortalContainerContext';

/**
 * The window that shows the caller, and the part of its title bar that the page may use: nothing where the system draws
 * the title bar itself.
 */
function useTitleBarArea() {
  const container = useContext(PortalContainerContext);
  const targetWindow = container?.ownerDocument.defaultView ?? window;
  useWindowControlsOverlayWatcher({ onChanged: useForceUpdate(), targetWindow });
  const overlay = targetWindow.navigator.windowControlsOverlay;
  return { targetWindow, overlay, area: overlay?.visible ? overlay.getTitlebarAreaRect() : null };
}

const areaStyle = { alignSelf: 'stretch', flexShrink: 0 } as const;

interface TitleBarSafeAreaProps {
  backgroundColor?: string;
}

/** Keeps content clear of the system's window buttons at the left end of a title bar. */
export function TitleBarLeftSafeArea({ backgroundColor = 'transparent' }: TitleBarSafeAreaProps) {
  const { area } = useTitleBarArea();
  const isFullScreenOnMac = desktopModules !== null && isMacLike() && EditorWindow.isFullScreen();
  const width = isFullScreenOnMac ? 0 : (area?.x ?? 0);
  return width === 0 ? null : <div style={{ ...areaStyle, width, backgroundColor }} />;
}

/** The same at the right end. */
export function TitleBarRightSafeArea({ backgroundColor = 'transparent' }: TitleBarSafeAreaProps) {
  const { targetWindow, overlay, area } = useTitleBarArea();
  // For windows that don't say where their buttons are.
  const usualWidth = !overlay && desktopModules && !isMacLike() ? 150 : 0;
  const minWidth = area ? targetWindow.innerWidth - (area.x + area.width) : usualWidth;
  return <div style={{ ...areaStyle, minWidth, backgroundColor }} />;
}
