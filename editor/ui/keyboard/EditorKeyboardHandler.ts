import { type EditorKey, editorKeyRecords } from '@foundation/preferences/editorKeys';
import { getKeyName } from '@foundation/preferences/shortcuts';
import { isMacLike } from '@foundation/window/platform';

/** The fields that handlers read from DOM and React events. */
interface ModifierFlags {
  metaKey: boolean;
  altKey: boolean;
  ctrlKey: boolean;
  shiftKey: boolean;
}

interface KeyPress extends ModifierFlags {
  keyCode: number;
  target: EventTarget | null;
  preventDefault(): void;
  stopPropagation(): void;
}

type ZoomKey = 'onZoomIn' | 'onZoomOut';

/** What the keys of an editor do. `editorKeys` says which they are. */
export interface ShortcutCallbacks extends Partial<Record<Exclude<EditorKey, ZoomKey>, () => void>> {
  onZoomIn?: (event: KeyPress) => void;
  onZoomOut?: (event: KeyPress) => void;
  onMove?: (deltaX: number, deltaY: number) => void;
  onEscape?: () => void;
  onToggleGrabbingTool?: (isGrabbing: boolean) => void;
}

/** How far an arrow key moves with Shift; 1 without. */
export const shiftMoveStep = 5;
export const middleMouseButton = 1;

const spaceBar = 32;

const withCommand = ({ ctrlKey, metaKey }: ModifierFlags) => ctrlKey || metaKey;
const moves: Readonly<Record<string, [x: number, y: number]>> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

const bindings = editorKeyRecords
  .flatMap(([name, { shortcuts, isExact = false }]) =>
    shortcuts.map((shortcut) => {
      const parts = shortcut.split('+');
      return {
        name,
        isExact,
        key: parts.at(-1),
        needsCommand: parts.includes('CmdOrCtrl'),
        needsShift: parts.includes('Shift'),
      };
    }),
  )
  // With Shift held, the key that needs it comes first.
  .sort((a, b) => Number(b.needsShift) - Number(a.needsShift));

function findEditorKey(event: KeyPress): EditorKey | undefined {
  const pressed = getKeyName(event.keyCode);
  const hasCommand = withCommand(event);
  return bindings.find(({ key, needsCommand, needsShift, isExact }) =>
    key !== pressed
      ? false
      : isExact
        ? needsCommand === hasCommand && needsShift === event.shiftKey && (needsCommand || !event.altKey)
        : (hasCommand || !needsCommand) && (event.shiftKey || !needsShift),
  )?.name;
}

/**
 * Whether a key is meant for a field, or for a popover, such as a colour chooser. Asked through the element's own window: the
 * element may live in a pop-out window.
 */
const isForField = (target: EventTarget | null) =>
  target !== null &&
  'closest' in target &&
  typeof target.closest === 'function' &&
  target.closest('textarea, input, [contenteditable="true"], [popover]') !== null;

interface EditorKeyboardHandlerOptions {
  /** While it returns false, shortcuts are ignored. */
  isActive?: () => boolean;
  shortcutCallbacks: ShortcutCallbacks;
}

/**
 * Keyboard handling for canvases, lists and trees: attached to their element, it tracks the keys held during pointer
 * gestures, and maps key presses to callbacks.
 */
export class EditorKeyboardHandler {
  readonly #isActive: (() => boolean) | undefined;
  readonly #callbacks: ShortcutCallbacks;
  #held: ModifierFlags = { metaKey: false, altKey: false, ctrlKey: false, shiftKey: false };
  #isSpaceHeld = false;
  #isMiddleButtonHeld = false;

  constructor({ isActive, shortcutCallbacks }: EditorKeyboardHandlerOptions) {
    this.#isActive = isActive;
    this.#callbacks = { ...shortcutCallbacks };
  }

  onKeyDown = (event: KeyPress): void => {
    this.#copyModifiers(event);
    if (this.#isActive?.() === false || isForField(event.target)) return;
    if (event.keyCode === spaceBar) this.#holdSpace(event, true);

    const callback = this.#findCallback(event);
    if (!callback) return;
    event.preventDefault();
    callback();
  };

  #findCallback(event: KeyPress): (() => void) | undefined {
    const { onMove, onEscape, onUndo, onRedo } = this.#callbacks;
    const pressed = getKeyName(event.keyCode) ?? '';
    if (pressed === 'Escape') return onEscape;
    const direction = moves[pressed];
    if (direction) {
      const step = event.shiftKey ? shiftMoveStep : 1;
      return onMove && (() => onMove(direction[0] * step, direction[1] * step));
    }
    const name = findEditorKey(event);
    if (name === 'onZoomIn' || name === 'onZoomOut') {
      const zoom = this.#callbacks[name];
      return zoom && (() => zoom(event));
    }
    const callback = name && this.#callbacks[name];
    if (callback) return callback;
    // The browser must not undo on its own in an editor that undoes only one way.
    return (name === 'onUndo' || name === 'onRedo') && (onUndo || onRedo) ? () => {} : undefined;
  }

  onKeyUp = (event: KeyPress): void => {
    this.#copyModifiers(event);
    if (event.keyCode === spaceBar) this.#holdSpace(event, false);
  };

  onMouseDown = ({ button }: { button: number }): void =>
    this.#changeGrabbing(() => {
      this.#isMiddleButtonHeld = button === middleMouseButton;
    });

  onMouseUp = ({ button }: { button: number }): void => {
    if (button !== middleMouseButton) return;
    this.#changeGrabbing(() => {
      this.#isMiddleButtonHeld = false;
    });
  };

  onDragOver = (event: ModifierFlags): void => this.#copyModifiers(event);

  /** Resets the held keys, for when the focus leaves before they are released. */
  resetModifiers(): void {
    this.#held = { metaKey: false, altKey: false, ctrlKey: false, shiftKey: false };
    this.#changeGrabbing(() => {
      this.#isSpaceHeld = false;
      this.#isMiddleButtonHeld = false;
    });
  }

  shouldMoveView = () => this.#isSpaceHeld || this.#isMiddleButtonHeld;
  shouldIgnoreDoubleClick = () => Object.values(this.#held).includes(true);

  shouldZoom(wheelEvent: Pick<ModifierFlags, 'ctrlKey' | 'metaKey'>): boolean {
    if (wheelEvent.ctrlKey || wheelEvent.metaKey) return true;
    return isMacLike() ? withCommand(this.#held) : !this.shouldIgnoreDoubleClick();
  }

  #copyModifiers({ metaKey, altKey, ctrlKey, shiftKey }: ModifierFlags) {
    this.#held = { metaKey, altKey, ctrlKey, shiftKey };
  }

  #holdSpace(event: KeyPress, isHeld: boolean) {
    if (this.#callbacks.onToggleGrabbingTool) {
      event.preventDefault();
      event.stopPropagation();
    }
    this.#changeGrabbing(() => {
      this.#isSpaceHeld = isHeld;
    });
  }

  #changeGrabbing(change: () => void) {
    const before = this.shouldMoveView();
    change();
    if (this.shouldMoveView() !== before) this.#callbacks.onToggleGrabbingTool?.(this.shouldMoveView());
  }
}
