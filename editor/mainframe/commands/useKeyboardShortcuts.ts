import { type CommandArea, type CommandMetadata, commandsList } from '@editor/commands/commandsList';
import { gameFrames } from '@editor/preview/gameFrames';
import {
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerServer,
} from '@editor/preview/PreviewDebuggerServer';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { isDesktop, optionalRequire } from '@foundation/optionalRequire';
import type { CommandName } from '@foundation/preferences/CommandName';
import { type ShortcutMap, secondaryDefaultShortcuts } from '@foundation/preferences/defaultShortcuts';
import {
  getShortcutMetadataFromEvent,
  isTextInputFocused,
  type KeyPress,
} from '@foundation/preferences/shortcuts';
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

const [f1, f12] = [112, 123];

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
  const metadata = commandsList[name as CommandName];
  return metadata.noShortcut ? null : { name: name as CommandName, metadata };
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

  useEffect(() => {
    if (!previewDebuggerServer) return;
    const runFromGame = (key: KeyPress, isConfirmed: boolean) => {
      // The user types somewhere else.
      if (!gameFrames.embeddedGameFrame?.hasFocus()) return;
      const { shortcutString, isValid } = getShortcutMetadataFromEvent(key);
      const command = isValid && findCommand(latest.current.shortcutMap, shortcutString, () => true);
      if (command && mayRunFromGame(command, key, isConfirmed)) latest.current.onRunCommand(command.name);
    };
    const channels = optionalRequire('channels');
    if (channels) return channels.on('key-pressed-in-frame', (key) => runFromGame(key, true));
    return previewDebuggerServer.registerCallbacks({
      onHandleParsedMessage({ id, parsedMessage: { command, payload } }) {
        if (
          id === embeddedGameFrameDebuggerId &&
          command === 'handleKeyboardShortcutFromInGameEditor' &&
          navigator.userActivation?.isActive !== false
        )
          runFromGame(readKeyPress(payload), false);
      },
    });
  }, [previewDebuggerServer]);
}

/** What editing a scene needs, and does no harm when it wasn't the user who asked for it. */
const harmlessAreas: readonly CommandArea[] = ['SCENE', 'SCENE_3D', 'TILEMAP'];
const harmlessCommands: readonly CommandName[] = [
  'SAVE_PROJECT',
  'LAUNCH_NEW_PREVIEW',
  'HOT_RELOAD_PREVIEW',
  'OPEN_COMMAND_PALETTE',
];

/**
 * Games run the code of whoever made the project, whose settings can put any command on any key. Only the desktop shell
 * can confirm that the user has pressed a key, and single letters are pressed to move through the scene.
 */
function mayRunFromGame(
  { name, metadata }: { name: CommandName; metadata: CommandMetadata },
  { keyCode, ctrlKey, metaKey, altKey }: KeyPress,
  isConfirmed: boolean,
): boolean {
  const isMeant = ctrlKey || metaKey || altKey || (keyCode >= f1 && keyCode <= f12);
  return (isConfirmed && isMeant) || harmlessAreas.includes(metadata.area) || harmlessCommands.includes(name);
}

function readKeyPress(payload: unknown): KeyPress {
  const isDown = (name: string) => SafeExtractor.extractBooleanProperty(payload, name) ?? false;
  return {
    keyCode: SafeExtractor.extractNumberProperty(payload, 'keyCode') ?? 0,
    metaKey: isDown('metaKey'),
    ctrlKey: isDown('ctrlKey'),
    altKey: isDown('altKey'),
    shiftKey: isDown('shiftKey'),
  };
}
