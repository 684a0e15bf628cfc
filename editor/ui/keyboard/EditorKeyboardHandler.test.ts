// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { EditorKeyboardHandler, type ShortcutCallbacks } from './EditorKeyboardHandler';

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses must be hoisted as well. An
 * object, so that a test can change the platform after the mock is set up.
 */
const platform = vi.hoisted(() => ({ isMac: false }));
vi.mock('@foundation/window/platform', () => ({ isMacLike: () => platform.isMac }));
// The wheel tests set this to true, and it would otherwise leak into the next test.
beforeEach(() => {
  platform.isMac = false;
});

/**
 * The handler reads `keyCode`, so these are the codes that browsers send for the keys.
 */
const codes = { Up: 38, Down: 40, A: 65, C: 67, F: 70, Z: 90, Space: 32, Delete: 46, F2: 113 };

/** "Ctrl+Shift+A" as an event. */
function press(shortcut: string, target: Element = document.body) {
  // The last part is the key and the rest are modifiers, so a lone "F2" has none.
  const parts = shortcut.split('+');
  return {
    keyCode: codes[parts.at(-1) as keyof typeof codes],
    ctrlKey: parts.includes('Ctrl'),
    shiftKey: parts.includes('Shift'),
    altKey: parts.includes('Alt'),
    metaKey: parts.includes('Meta'),
    target,
    preventDefault: vi.fn(),
    stopPropagation: vi.fn(),
  };
}

/**
 * Creates a handler with just the named callbacks, because a missing callback is part of what is
 * tested. Each call is logged as its name followed by its arguments, so the order can be checked
 * too.
 */
function record(names: Array<keyof ShortcutCallbacks>, isActive?: () => boolean) {
  const calls: unknown[][] = [];
  const shortcutCallbacks = Object.fromEntries(
    names.map((name) => [name, (...args: unknown[]) => calls.push([name, ...args])]),
  );
  return { calls, handler: new EditorKeyboardHandler({ isActive, shortcutCallbacks }) };
}

// With Shift, an arrow moves five steps: Down is [0, 1], so `onMove` gets 0 and 5. In the third
// row the keys belong to `onDeselectAll`, and its absence must not make them select everything.
test.each<[string, Array<keyof ShortcutCallbacks>, unknown[][]]>([
  ['Shift+Down', ['onMove'], [['onMove', 0, 5]]],
  ['Ctrl+Down', ['onMove'], [['onMove', 0, 1]]],
  ['Ctrl+Shift+A', ['onSelectAll'], []],
  ['Ctrl+Shift+A', ['onSelectAll', 'onDeselectAll'], [['onDeselectAll']]],
  ['Ctrl+Z', ['onUndo', 'onRedo'], [['onUndo']]],
  ['Meta+Shift+Z', ['onUndo', 'onRedo'], [['onRedo']]],
  ['F', ['onSearch', 'onFocusOnSelection'], [['onFocusOnSelection']]],
  ['Ctrl+F', ['onSearch', 'onFocusOnSelection'], [['onSearch']]],
  ['Alt+F', ['onSearch', 'onFocusOnSelection'], []],
  ['C', ['onCopy'], []],
  ['F2', ['onRename'], [['onRename']]],
])('%s with %j set calls %j', (shortcut, names, expected) => {
  const { calls, handler } = record(names);
  const event = press(shortcut);
  handler.onKeyDown(event);
  expect(calls).toEqual(expected);
  // The browser's own action is prevented once per call, and left alone when no callback ran.
  expect(event.preventDefault).toHaveBeenCalledTimes(expected.length);
});

test('the browser does not undo in an editor that can only undo the other way', () => {
  const { calls, handler } = record(['onUndo']);
  const event = press('Ctrl+Shift+Z');
  handler.onKeyDown(event);
  expect(calls).toEqual([]);
  expect(event.preventDefault).toHaveBeenCalled();
});

// Modifiers are copied before the handler checks whether the key is meant for a field. So Shift
// from the second press counts, although neither press deletes anything.
test('typing and choosing a color trigger nothing, but held keys still count', () => {
  const { calls, handler } = record(['onDelete']);
  const chooser = document.createElement('div');
  chooser.popover = 'auto';
  // The key is pressed on a child, which shows that the popover is looked for among the ancestors
  // as well.
  const slider = chooser.appendChild(document.createElement('div'));
  handler.onKeyDown(press('Delete', slider));
  handler.onKeyDown(press('Shift+Delete', document.createElement('input')));
  expect(calls).toEqual([]);
  expect(handler.shouldIgnoreDoubleClick()).toBe(true);
});

test('an editor that is not active leaves its keys alone', () => {
  const { calls, handler } = record(['onCopy'], () => false);
  handler.onKeyDown(press('Ctrl+C'));
  expect(calls).toEqual([]);
});

// The callback runs only when the combined state changes. The button goes down while Space is held
// and Space goes up while the button is held, so neither is reported.
test('the hand tool lasts from the first to the last of Space and the middle button', () => {
  const { calls, handler } = record(['onToggleGrabbingTool']);
  handler.onKeyDown(press('Space'));
  handler.onMouseDown({ button: 1 });
  handler.onKeyUp(press('Space'));
  expect(calls).toEqual([['onToggleGrabbingTool', true]]);
  handler.onMouseUp({ button: 1 });
  expect(calls).toEqual([
    ['onToggleGrabbingTool', true],
    ['onToggleGrabbingTool', false],
  ]);
});

// On a Mac, only Ctrl or Meta makes the wheel zoom, whether held earlier or set on the wheel event
// itself. Elsewhere the wheel zooms unless a modifier is held, and Space isn't one.
test.each([
  { isMac: true, held: 'Space', wheel: {}, zooms: false },
  { isMac: true, held: 'Space', wheel: { ctrlKey: true }, zooms: true },
  { isMac: true, held: 'Meta+Space', wheel: {}, zooms: true },
  { isMac: false, held: 'Space', wheel: {}, zooms: true },
  { isMac: false, held: 'Shift+Space', wheel: {}, zooms: false },
])('the wheel zooms: $zooms with $held held on a Mac: $isMac', ({ isMac, held, wheel, zooms }) => {
  platform.isMac = isMac;
  // No callbacks are needed: the handler tracks held keys regardless.
  const { handler } = record([]);
  handler.onKeyDown(press(held));
  expect(handler.shouldZoom({ ctrlKey: false, metaKey: false, ...wheel })).toBe(zooms);
});
