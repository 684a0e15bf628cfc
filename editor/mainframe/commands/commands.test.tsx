// @vitest-environment happy-dom

import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import { ScopedCommandManagerProvider } from '@editor/commands/commandManagerProviders';
import { useCommand } from '@editor/commands/useCommand';
import { gameFrames } from '@editor/preview/gameFrames';
import type { InGameEdition } from '@editor/preview/inGameEdition/InGameEdition';
import type {
  PreviewDebuggerServer,
  PreviewDebuggerServerCallbacks,
} from '@editor/preview/PreviewDebuggerServer';
import type { CommandName } from '@foundation/preferences/CommandName';
import { cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useKeyboardShortcuts } from './useKeyboardShortcuts';

const variant = vi.hoisted(() => ({ isDesktop: false }));
vi.mock('@foundation/optionalRequire', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  get isDesktop() {
    return variant.isDesktop;
  },
}));

beforeEach(() => {
  variant.isDesktop = false;
});
afterEach(() => {
  cleanup();
  document.body.innerHTML = '';
});

interface OfferProps {
  name: CommandName;
  enabled?: boolean;
  handler: () => void;
}

function Offer({ name, enabled = true, handler }: OfferProps) {
  useCommand(name, enabled, { handler });
  return null;
}

describe('Commands of tabs', () => {
  it('can run while their tab is shown and they are enabled, with the latest handler', () => {
    const commandManager = new CommandManager();
    const done: string[] = [];
    const run = (name: CommandName) => commandManager.getNamedCommand(name)?.handler?.();
    const show = (shown: string, enabled: boolean, text: string) => (
      <CommandManagerContext.Provider value={commandManager}>
        {['a', 'b'].map((tab) => (
          <ScopedCommandManagerProvider key={tab} active={tab === shown}>
            <Offer name="OPEN_SCENE_VARIABLES" handler={() => done.push(`${tab} ${text}`)} />
            {tab === 'a' && <Offer name="EDIT_LAYER" enabled={enabled} handler={() => done.push('layer')} />}
          </ScopedCommandManagerProvider>
        ))}
      </CommandManagerContext.Provider>
    );
    const { rerender, unmount } = render(show('a', true, 'first'));
    run('OPEN_SCENE_VARIABLES');
    run('EDIT_LAYER');
    rerender(show('a', false, 'second'));
    run('OPEN_SCENE_VARIABLES');
    run('EDIT_LAYER');
    rerender(show('b', true, 'third'));
    run('OPEN_SCENE_VARIABLES');
    run('EDIT_LAYER');
    expect(done).toEqual(['a first', 'layer', 'a second', 'b third']);
    unmount();
    expect(commandManager.getAllNamedCommands()).toEqual([]);
  });

  it('wait for their name when another tab, shown at the same time, offers it', () => {
    const commandManager = new CommandManager();
    const [first, second] = [vi.fn(), vi.fn()];
    commandManager.registerCommand('EDIT_OBJECT', { handler: first });
    const command = { handler: second };
    commandManager.registerCommand('EDIT_OBJECT', command);
    commandManager.deregisterCommand('EDIT_OBJECT', command);
    commandManager.getNamedCommand('EDIT_OBJECT')?.handler?.();
    expect([first, second].map((handler) => handler.mock.calls.length)).toEqual([1, 0]);
  });
});

const onRunCommand = vi.fn<(name: CommandName) => void>();
let gameMessages: PreviewDebuggerServerCallbacks | undefined;
const server: Partial<PreviewDebuggerServer> = {
  registerCallbacks(callbacks) {
    gameMessages = callbacks;
    return () => {};
  },
};

function Frame({ inPopOut }: { inPopOut?: boolean }) {
  useKeyboardShortcuts({
    onRunCommand,
    previewDebuggerServer: server as PreviewDebuggerServer,
    ignoreHandledByDesktopMenu: inPopOut,
  });
  return (
    <div className="main-frame">
      <input aria-label="name" />
      <button type="button">in the frame</button>
    </div>
  );
}

describe('Shortcuts', () => {
  const press = (keyCode: number, modifiers: KeyboardEventInit = {}) => {
    const event = new KeyboardEvent('keydown', { cancelable: true, bubbles: true, ...modifiers });
    Object.defineProperty(event, 'keyCode', { value: keyCode });
    document.dispatchEvent(event);
    return event.defaultPrevented;
  };
  const [f, k, p, s, v, w, z, f8] = [70, 75, 80, 83, 86, 87, 90, 119] as const;

  beforeEach(() => onRunCommand.mockClear());

  it.each([
    ['a single key', v, {}, 'OPEN_SCENE_VARIABLES'],
    ['modifiers', s, { ctrlKey: true, shiftKey: true }, 'SAVE_PROJECT_AS'],
    ['the command key', p, { metaKey: true }, 'OPEN_COMMAND_PALETTE'],
    ['the second shortcut of the palette', k, { ctrlKey: true }, 'OPEN_COMMAND_PALETTE'],
    ['a key of the editor in the game', w, {}, null],
    ['a key that text fields need', z, { ctrlKey: true }, null],
    ['another one', f, { ctrlKey: true }, null],
  ])('run commands by %s', (_, keyCode, modifiers, command) => {
    render(<Frame />);
    expect(press(keyCode, modifiers)).toBe(command !== null);
    expect(onRunCommand.mock.calls).toEqual(command ? [[command]] : []);
  });

  it('leave keys to text fields, and to dialogs', () => {
    const { getByLabelText, getByText } = render(<Frame />);
    getByText('in the frame').focus();
    expect(press(v)).toBe(true);
    getByLabelText('name').focus();
    expect(press(v)).toBe(false);
    const inDialog = document.body.appendChild(document.createElement('button'));
    inDialog.focus();
    expect(press(v)).toBe(true);
    expect(onRunCommand).toHaveBeenCalledTimes(1);
  });

  it('leave menu shortcuts to the native menu, which only serves the main window', () => {
    variant.isDesktop = true;
    const { unmount } = render(<Frame />);
    expect(press(s, { ctrlKey: true })).toBe(false);
    unmount();
    render(<Frame inPopOut />);
    expect(press(s, { ctrlKey: true })).toBe(true);
    expect(onRunCommand.mock.calls).toEqual([['SAVE_PROJECT']]);
  });

  it.each([
    ['the in-game editor', 'embedded-game-frame', { keyCode: s, ctrlKey: true }, ['SAVE_PROJECT']],
    ['another game', 'preview-ws-0', { keyCode: s, ctrlKey: true }, []],
    ['nonsense', 'embedded-game-frame', { keyCode: {}, ctrlKey: 'yes' }, []],
    ['a command that reaches out of the scene', 'embedded-game-frame', { keyCode: f8 }, []],
  ])('come from %s only as far as editing needs them', (_, id, payload, commands) => {
    const hasFocus = vi.fn(() => true);
    gameFrames.embeddedGameFrame = { hasFocus } as Partial<InGameEdition> as InGameEdition;
    render(<Frame />);
    const parsedMessage = { command: 'handleKeyboardShortcutFromInGameEditor', payload };
    const forward = () => gameMessages?.onHandleParsedMessage?.({ id, parsedMessage });
    forward();
    hasFocus.mockReturnValue(false);
    forward();
    expect(onRunCommand.mock.calls.flat()).toEqual(commands);
    gameFrames.embeddedGameFrame = null;
  });
});
