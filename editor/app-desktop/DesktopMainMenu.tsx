import type { ChannelsOfKind } from '@app/channels';
import type { BuildMainMenuProps } from '@editor/mainframe/BuildMainMenuProps';
import { buildMainMenuDeclarativeTemplate } from '@editor/mainframe/mainMenu';
import { mainMenuEvents } from '@editor/mainframe/providers/mainMenuEvents';
import { previewPreferences } from '@editor/preview/preferences';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { optionalRequire } from '@foundation/optionalRequire';
import { usePreference } from '@foundation/preferences/usePreference';
import { useEffect, useRef } from 'react';

interface DesktopMainMenuProps {
  props: BuildMainMenuProps;
  runEvent(event: string, eventArgs?: unknown): void;
  extraCallbacks: { onClosePreview: ((windowId: number) => void) | null };
}

/** A common type for listeners of all menu events. */
type Listen = (event: ChannelsOfKind<'event'>, listener: (eventArgs?: unknown) => void) => () => void;

/** Installs the main menu as the native application menu, and handles its clicks. */
export function DesktopMainMenu({ props, runEvent, extraCallbacks }: DesktopMainMenuProps) {
  const closesPreviews = usePreference(previewPreferences.useShortcutToClosePreviewWindow);
  /** The menu belongs to the window that has the focus, which may be a preview. */
  const focused = useRef({ isEditor: true, windowId: 0 });
  const latest = useLatestRef({ runEvent, extraCallbacks, closesPreviews });

  useEffect(() => {
    const channels = optionalRequire('channels')!;
    const listen = channels.on.bind(channels) as Listen;

    const close = () => {
      const { closesPreviews, extraCallbacks, runEvent } = latest.current;
      // The page of a minimized window always has the focus, as far as it knows.
      if (focused.current.isEditor) runEvent('main-menu-close');
      else if (closesPreviews) extraCallbacks.onClosePreview?.(focused.current.windowId);
    };
    const answer = (event: string, eventArgs: unknown) => {
      if (event === 'main-menu-close') return close();
      // A late event must not make it miss a save.
      const isEditorFocused = focused.current.isEditor || document.hasFocus();
      if (isEditorFocused || event === 'update-status') latest.current.runEvent(event, eventArgs);
    };

    const subscriptions = [
      channels.on('application-window-focus', (window) => {
        focused.current = window;
      }),
      // Leaving a preview focuses the editor again, unless another window has already got the focus.
      channels.on('application-window-blur', ({ windowId, isEditor }) => {
        if (windowId === focused.current.windowId) focused.current = { windowId, isEditor: !isEditor };
      }),
      ...mainMenuEvents.map((event) => listen(event, (eventArgs) => answer(event, eventArgs))),
    ];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, []);

  useEffect(
    () => optionalRequire('channels')!.send('set-main-menu', buildMainMenuDeclarativeTemplate(props)),
    [props],
  );

  return null;
}
