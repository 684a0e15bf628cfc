import { type CommandArea, getShortcut } from '@editor/commands/Command';
import { CommandManagerContext, type NamedCommand } from '@editor/commands/CommandManager';
import { gameFrames } from '@editor/preview/gameFrames';
import {
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerServer,
} from '@editor/preview/PreviewDebuggerServer';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { isDesktop, optionalRequire } from '@foundation/optionalRequire';
import type { ShortcutMap } from '@foundation/preferences/shortcuts';
import {
  getShortcutMetadataFromEvent,
  isTextInputFocused,
  type KeyPress,
  shortcutPreferences,
} from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import { useContext, useEffect } from 'react';

interface KeyboardShortcutsOptions {
  onRunCommand: (commandName: string) => void;
  /** Tells which shortcuts are pressed in the in-game editor. */
  previewDebuggerServer: PreviewDebuggerServer | null;
  targetDocument?: Document;
  /** For windows that the application's menu doesn't serve. */
  ignoreHandledByDesktopMenu?: boolean;
}

const [f1, f12] = [112, 123];

/** The first with that shortcut that can run now, else the first: its key does nothing, instead of what browsers do. */
function findCommand(
  registered: NamedCommand[],
  userShortcutMap: ShortcutMap,
  pressed: string,
): NamedCommand | undefined {
  // A project's settings can give a shortcut to any command.
  const commands = registered.filter(({ noShortcut, editorKey }) => !noShortcut && !editorKey);
  const matching = commands.filter((command) => getShortcut(command, userShortcutMap) === pressed);
  return (
    matching.find((command) => command.isEnabled()) ??
    matching[0] ??
    commands.find(({ secondaryShortcut }) => secondaryShortcut === pressed)
  );
}

/** Runs commands by their shortcuts, unless a text field or a dialog has the focus. */
export function useKeyboardShortcuts(options: KeyboardShortcutsOptions): void {
  const { previewDebuggerServer, targetDocument = document } = options;
  const commandManager = useContext(CommandManagerContext);
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const latest = useLatestRef({
    ...options,
    findCommand: (pressed: string) =>
      findCommand(commandManager.getRegisteredCommands(), userShortcutMap, pressed),
  });

  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const { onRunCommand, ignoreHandledByDesktopMenu, findCommand } = latest.current;
      const { shortcutString, isValid } = getShortcutMetadataFromEvent(event);
      const command = isValid && findCommand(shortcutString);
      if (!command) return;
      // The item of the menu has the same shortcut.
      if (isDesktop && command.handledByDesktopMenu && !ignoreHandledByDesktopMenu) return;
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
      const command = isValid && latest.current.findCommand(shortcutString);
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
const harmlessCommands: readonly string[] = [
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
  { name, area }: NamedCommand,
  { keyCode, ctrlKey, metaKey, altKey }: KeyPress,
  isConfirmed: boolean,
): boolean {
  const isMeant = ctrlKey || metaKey || altKey || (keyCode >= f1 && keyCode <= f12);
  return (isConfirmed && isMeant) || harmlessAreas.includes(area) || harmlessCommands.includes(name);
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
