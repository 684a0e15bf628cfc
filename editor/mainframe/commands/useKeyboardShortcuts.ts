import { type CommandMetadata, commandsList } from '@editor/commands/commandsList';
import {
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerServer,
} from '@editor/preview/PreviewDebuggerServer';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { isDesktop } from '@foundation/optionalRequire';
import type { CommandName } from '@foundation/preferences/CommandName';
import { type ShortcutMap, secondaryDefaultShortcuts } from '@foundation/preferences/defaultShortcuts';
import { getShortcutMetadataFromEvent, isTextInputFocused } from '@foundation/preferences/shortcuts';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import { useEffect } from 'react';

interface KeyboardShortcutsOptions {
  onRunCommand: (commandName: CommandName) => void;
  /** Also handles shortcuts pressed in the in-game editor. */
  previewDebuggerServer: PreviewDebuggerServer | null;
  targetDocument?: Document;
  /** For windows that the application's menu doesn't serve. */
  ignoreHandledByDesktopMenu?: boolean;
}

const findName = (map: ShortcutMap, shortcut: string, fits: (name: string) => boolean): string | undefined =>
  Object.entries(map).find(([name, candidate]) => candidate === shortcut && fits(name))?.[0];

/** The first command with that shortcut, whether it can run now or not. */
function findCommand(
  shortcutMap: ShortcutMap,
  shortcut: string,
  fits: (name: string) => boolean,
): { name: CommandName; metadata: CommandMetadata } | null {
  const name = findName(shortcutMap, shortcut, fits) ?? findName(secondaryDefaultShortcuts, shortcut, fits);
  // A project's settings can give a shortcut to any name.
  if (!name || !Object.hasOwn(commandsList, name)) return null;
  return { name: name as CommandName, metadata: commandsList[name as CommandName] };
}

/** Runs commands by their shortcuts, unless a text field or a dialog has the focus. */
export function useKeyboardShortcuts(options: KeyboardShortcutsOptions): void {
  const { previewDebuggerServer, targetDocument = document } = options;
  const latest = useLatestRef({ ...options, shortcutMap: useShortcutMap() });

  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const { shortcutMap, onRunCommand, ignoreHandledByDesktopMenu } = latest.current;
      const { shortcutString, isValid } = getShortcutMetadataFromEvent(event);
      const command =
        isValid &&
        findCommand(
          shortcutMap,
          shortcutString,
          (name) =>
            Object.hasOwn(commandsList, name) && !commandsList[name as CommandName].handledByInGameEditor,
        );
      if (!command) return;
      // The item of the menu has the same shortcut.
      if (isDesktop && command.metadata.handledByDesktopMenu && !ignoreHandledByDesktopMenu) return;
      if (isTextInputFocused(targetDocument)) return;
      // In a select, letters choose an option.
      if (targetDocument.activeElement?.tagName === 'SELECT' && !event.ctrlKey && !event.metaKey) return;
      event.preventDefault();
      if (!isFocusOutsideEditorFrame(targetDocument)) onRunCommand(command.name);
    };
    targetDocument.addEventListener('keydown', onKeyDown);
    return () => targetDocument.removeEventListener('keydown', onKeyDown);
  }, [targetDocument]);

  useEffect(
    () =>
      previewDebuggerServer?.registerCallbacks({
        onHandleParsedMessage({ id, parsedMessage: { command, payload } }) {
          // Any running game can send this command, but only the edited one has the user's keys.
          if (id !== embeddedGameFrameDebuggerId || command !== 'handleKeyboardShortcutFromInGameEditor')
            return;
          const shortcut = readForwardedShortcut(payload);
          const found = shortcut && findCommand(latest.current.shortcutMap, shortcut, () => true);
          if (!found) return;
          if (isTextInputFocused() || isFocusOutsideEditorFrame())
            console.warn(
              'Shortcut received from the in-game editor, despite the user having a dialog opened or being typing. Ignoring. Still double check why this shortcut was received.',
            );
          else latest.current.onRunCommand(found.name);
        },
      }),
    [previewDebuggerServer],
  );
}

function readForwardedShortcut(payload: unknown): string | null {
  const isDown = (name: string) => SafeExtractor.extractBooleanProperty(payload, name) ?? false;
  const keyCode = SafeExtractor.extractNumberProperty(payload, 'keyCode');
  if (!keyCode) return null;
  const { shortcutString, isValid } = getShortcutMetadataFromEvent({
    keyCode,
    metaKey: isDown('metaKey'),
    ctrlKey: isDown('ctrlKey'),
    altKey: isDown('altKey'),
    shiftKey: isDown('shiftKey'),
  });
  return isValid ? shortcutString : null;
}
