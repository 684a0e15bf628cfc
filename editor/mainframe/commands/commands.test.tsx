// @vitest-environment happy-dom

import { type Command, defineCommands } from '@editor/commands/Command';
import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import { ScopedCommandManagerProvider } from '@editor/commands/commandManagerProviders';
import { bindCommand, useCommands } from '@editor/commands/useCommands';
import { gameFrames } from '@editor/preview/gameFrames';
import type { InGameEdition } from '@editor/preview/inGameEdition/InGameEdition';
import type {
  PreviewDebuggerServer,
  PreviewDebuggerServerCallbacks,
} from '@editor/preview/PreviewDebuggerServer';
import { msg } from '@foundation/i18n';
import { cleanup, render } from '@testing-library/react';
import { ColorPicker } from '@ui/fields/ColorPicker';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { allCommands } from './allCommands';
import { useKeyboardShortcuts } from './useKeyboardShortcuts';

/**
 * `vi.mock` is hoisted above the imports, so its factory can only use variables that are hoisted
 * as well. Tests change this object instead of replacing it, which keeps the factory's reference
 * valid.
 */
const variant = vi.hoisted(() => ({ isDesktop: false }));
vi.mock('@foundation/optionalRequire', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // A getter, so that each read gives the current value of `variant`. A plain property would keep
  // the value it had when the factory ran, and a test could no longer switch to the desktop.
  get isDesktop() {
    return variant.isDesktop;
  },
}));

beforeEach(() => {
  variant.isDesktop = false;
});
// `cleanup` unmounts what was rendered, which also takes the hook's listeners off the document.
// Emptying the body then removes elements that a test appended by itself.
afterEach(() => {
  cleanup();
  document.body.innerHTML = '';
});

interface OfferProps {
  command: Command<OfferProps>;
  enabled?: boolean;
  handler: () => void;
}

/**
 * Shared by both commands, because everything that varies comes from the props: an offer without
 * `enabled` counts as enabled, and the handler is the one of the latest props.
 */
const record = {
  displayText: msg('Test'),
  isEnabled: ({ enabled = true }: OfferProps) => enabled,
  handler: ({ handler }: OfferProps) => handler(),
};
const { OPEN_SCENE_VARIABLES, EDIT_LAYER } = defineCommands<OfferProps>('SCENE')({
  OPEN_SCENE_VARIABLES: record,
  EDIT_LAYER: record,
});
/**
 * Built once, so that every render of `Offer` passes the same object for a command instead of a
 * new one.
 */
const commandsOf = new Map([OPEN_SCENE_VARIABLES, EDIT_LAYER].map((command) => [command, { command }]));

function Offer(props: OfferProps) {
  useCommands(commandsOf.get(props.command)!, props);
  return null;
}

describe('Commands of tabs', () => {
  it('can run while their tab is shown and they are enabled, with the latest handler', () => {
    const commandManager = new CommandManager();
    const done: string[] = [];
    // A command that can't be found or has no handler does nothing here, so it shows as a missing
    // entry in `done`.
    const run = (name: string) => commandManager.getNamedCommand(name)?.handler?.();
    const show = (shown: string, enabled: boolean, text: string) => (
      <CommandManagerContext.Provider value={commandManager}>
        {['a', 'b'].map((tab) => (
          <ScopedCommandManagerProvider key={tab} active={tab === shown}>
            <Offer command={OPEN_SCENE_VARIABLES} handler={() => done.push(`${tab} ${text}`)} />
            {tab === 'a' && (
              <Offer command={EDIT_LAYER} enabled={enabled} handler={() => done.push('layer')} />
            )}
          </ScopedCommandManagerProvider>
        ))}
      </CommandManagerContext.Provider>
    );
    // Six runs leave four entries. The first render gives "a first" and "layer"; the second
    // disables the layer command, so only "a second" is added; with tab b shown only "b third" is,
    // since b doesn't offer the layer command and a is hidden.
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
    const done: string[] = [];
    const can = { first: true, second: true };
    // The props come from a function, so a change to `can` after the registration still counts at
    // the next run.
    const offer = (name: 'first' | 'second') =>
      bindCommand(EDIT_LAYER, () => ({
        command: EDIT_LAYER,
        enabled: can[name],
        handler: () => done.push(name),
      }));
    const [first, second] = [offer('first'), offer('second')];
    const run = () => commandManager.getNamedCommand('EDIT_LAYER')?.handler?.();
    // Both stay registered under one name, and the first that is enabled gets it. The four runs
    // give "first", then "second" once the first is disabled, then nothing as the second is gone,
    // then "first" again.
    commandManager.registerCommand(first);
    commandManager.registerCommand(second);
    run();
    can.first = false;
    run();
    commandManager.deregisterCommand(second);
    run();
    can.first = true;
    run();
    expect(done).toEqual(['first', 'second', 'first']);
  });
});

const onRunCommand = vi.fn<(name: string) => void>();
let gameMessages: PreviewDebuggerServerCallbacks | undefined;
/**
 * Keeps the callbacks that the hook registers, so that a test can deliver messages as if a game
 * had sent them. The returned function is what the hook's effect calls when it ends.
 */
const server: Partial<PreviewDebuggerServer> = {
  registerCallbacks(callbacks) {
    gameMessages = callbacks;
    return () => {};
  },
};

/**
 * Uses the real records, so the tests check the shortcuts that users get. `isEnabled` is replaced
 * after the spread, as the records' own would be asked with null instead of a frame. Handlers
 * don't run either: the hook only reports a name to `onRunCommand`.
 */
const commandManager = new CommandManager();
for (const command of Object.values(allCommands))
  if (!command.handledByInGameEditor)
    commandManager.registerCommand({ ...bindCommand(command, () => null), isEnabled: () => true });

const renderFrame = (props: { inPopOut?: boolean } = {}) =>
  render(
    <CommandManagerContext value={commandManager}>
      <Frame {...props} />
    </CommandManagerContext>,
  );

/**
 * Offers the focus a text field, a plain button and a color chooser, all inside the frame.
 */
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
      <ColorPicker />
    </div>
  );
}

describe('Shortcuts', () => {
  // Tells whether the hook claimed the key, which is not the same as running a command. The event
  // must be cancelable, otherwise `preventDefault` has no effect and the result is false each
  // time.
  const press = (keyCode: number, modifiers: KeyboardEventInit = {}) => {
    const event = new KeyboardEvent('keydown', { cancelable: true, bubbles: true, ...modifiers });
    Object.defineProperty(event, 'keyCode', { value: keyCode });
    document.dispatchEvent(event);
    return event.defaultPrevented;
  };
  // Letters have the code of their capital, such as 83 for S. The function keys start at 112 with
  // F1, so F8 is 119.
  const [f, k, p, s, v, w, z, f8] = [70, 75, 80, 83, 86, 87, 90, 119] as const;

  beforeEach(() => onRunCommand.mockClear());

  // A null command means that the key is left alone altogether: its default isn't prevented and
  // nothing is reported.
  it.each([
    ['a single key', v, {}, 'OPEN_SCENE_VARIABLES'],
    ['modifiers', s, { ctrlKey: true, shiftKey: true }, 'SAVE_PROJECT_AS'],
    ['the command key', p, { metaKey: true }, 'OPEN_COMMAND_PALETTE'],
    ['the second shortcut of the palette', k, { ctrlKey: true }, 'OPEN_COMMAND_PALETTE'],
    ['a key of the editor in the game', w, {}, null],
    ['a key that text fields need', z, { ctrlKey: true }, null],
    ['another one', f, { ctrlKey: true }, null],
  ])('run commands by %s', (_, keyCode, modifiers, command) => {
    renderFrame();
    expect(press(keyCode, modifiers)).toBe(command !== null);
    expect(onRunCommand.mock.calls).toEqual(command ? [[command]] : []);
  });

  it('leave keys to text fields, to dialogs, and to color choosers', () => {
    const { getByLabelText, getByText, getByRole } = renderFrame();
    getByText('in the frame').focus();
    expect(press(v)).toBe(true);
    getByLabelText('name').focus();
    expect(press(v)).toBe(false);
    // This button is a child of the body, outside the frame, as the content of a dialog would be.
    // From there the key is still claimed but runs nothing, so of the three claimed presses in
    // this test only the first one counts as a call.
    const inDialog = document.body.appendChild(document.createElement('button'));
    inDialog.focus();
    expect(press(v)).toBe(true);
    getByRole('dialog', { hidden: true }).focus();
    expect(press(v)).toBe(true);
    expect(onRunCommand).toHaveBeenCalledTimes(1);
  });

  it('leave menu shortcuts to the native menu, which only serves the main window', () => {
    // In the main window the hook leaves Ctrl+S unprevented, for the menu to handle. A pop-out
    // ignores that rule, so the single expected call comes from the second press.
    variant.isDesktop = true;
    const { unmount } = renderFrame();
    expect(press(s, { ctrlKey: true })).toBe(false);
    unmount();
    renderFrame({ inPopOut: true });
    expect(press(s, { ctrlKey: true })).toBe(true);
    expect(onRunCommand.mock.calls).toEqual([['SAVE_PROJECT']]);
  });

  // Messages from a game aren't confirmed by the desktop shell, so a modifier or a function key
  // isn't enough. Ctrl+S passes because `SAVE_PROJECT` is listed as harmless, whereas F8 belongs
  // to a command of the project area that isn't.
  it.each([
    ['the in-game editor', 'embedded-game-frame', { keyCode: s, ctrlKey: true }, ['SAVE_PROJECT']],
    ['another game', 'preview-ws-0', { keyCode: s, ctrlKey: true }, []],
    ['nonsense', 'embedded-game-frame', { keyCode: {}, ctrlKey: 'yes' }, []],
    ['a command that reaches out of the scene', 'embedded-game-frame', { keyCode: f8 }, []],
  ])('come from %s only as far as editing needs them', (_, id, payload, commands) => {
    const hasFocus = vi.fn(() => true);
    gameFrames.embeddedGameFrame = { hasFocus } as Partial<InGameEdition> as InGameEdition;
    renderFrame();
    const parsedMessage = { command: 'handleKeyboardShortcutFromInGameEditor', payload };
    const forward = () => gameMessages?.onHandleParsedMessage?.({ id, parsedMessage });
    forward();
    // The same message is sent again without the focus. A single `SAVE_PROJECT` in the result
    // shows that the second one was dropped.
    hasFocus.mockReturnValue(false);
    forward();
    expect(onRunCommand.mock.calls.flat()).toEqual(commands);
    // `gameFrames` is shared by the whole module, so the fake frame must not stay for later tests.
    gameFrames.embeddedGameFrame = null;
  });
});
