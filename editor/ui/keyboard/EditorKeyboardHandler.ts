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

export interface ShortcutCallbacks {
  onMove?: (deltaX: number, deltaY: number) => void;
  onDelete?: () => void;
  onRename?: () => void;
  onCopy?: () => void;
  onCut?: () => void;
  onPaste?: () => void;
  onDuplicate?: () => void;
  onGroupInFolder?: () => void;
  onSelectAll?: () => void;
  onDeselectAll?: () => void;
  onUndo?: () => void;
  onRedo?: () => void;
  onSearch?: () => void;
  onFocusOnSelection?: () => void;
  onEscape?: () => void;
  onZoomIn?: (event: KeyPress) => void;
  onZoomOut?: (event: KeyPress) => void;
  onShift1?: () => void;
  onShift2?: () => void;
  onShift3?: () => void;
  onToggleGrabbingTool?: (isGrabbing: boolean) => void;
}

/** How far an arrow key moves with Shift; 1 without. */
export const shiftMoveStep = 5;
export const middleMouseButton = 1;

const spaceBar = 32;

interface Binding {
  keyCodes: number[];
  /** Absent: with any modifiers. */
  when?: (event: ModifierFlags) => boolean;
  /** Returns the call to make, or nothing when its callback isn't set. */
  call: (callbacks: ShortcutCallbacks, event: KeyPress) => (() => void) | undefined;
}

const withCommand = ({ ctrlKey, metaKey }: ModifierFlags) => ctrlKey || metaKey;
const withShift = ({ shiftKey }: ModifierFlags) => shiftKey;

const move = (keyCode: number, x: number, y: number): Binding => ({
  keyCodes: [keyCode],
  call: ({ onMove }, { shiftKey }) => {
    const step = shiftKey ? shiftMoveStep : 1;
    return onMove && (() => onMove(x * step, y * step));
  },
});

const bindings: Binding[] = [
  move(38, 0, -1),
  move(40, 0, 1),
  move(37, -1, 0),
  move(39, 1, 0),
  { keyCodes: [8, 46], call: ({ onDelete }) => onDelete },
  { keyCodes: [113], call: ({ onRename }) => onRename },
  { keyCodes: [67], when: withCommand, call: ({ onCopy }) => onCopy },
  { keyCodes: [88], when: withCommand, call: ({ onCut }) => onCut },
  { keyCodes: [86], when: withCommand, call: ({ onPaste }) => onPaste },
  { keyCodes: [68], when: withCommand, call: ({ onDuplicate }) => onDuplicate },
  { keyCodes: [71], when: withCommand, call: ({ onGroupInFolder }) => onGroupInFolder },
  {
    keyCodes: [65],
    when: withCommand,
    call: ({ onSelectAll, onDeselectAll }, { shiftKey }) => (shiftKey ? onDeselectAll : onSelectAll),
  },
  {
    keyCodes: [90],
    when: withCommand,
    call: ({ onUndo, onRedo }, { shiftKey }) => {
      // The browser must not undo on its own in an editor that undoes only one way.
      if (onUndo || onRedo) return () => (shiftKey ? onRedo : onUndo)?.();
    },
  },
  { keyCodes: [89], when: withCommand, call: ({ onRedo }) => onRedo },
  {
    keyCodes: [70],
    when: (event) => withCommand(event) && !event.shiftKey,
    call: ({ onSearch }) => onSearch,
  },
  {
    keyCodes: [70],
    when: (event) => !withCommand(event) && !event.shiftKey && !event.altKey,
    call: ({ onFocusOnSelection }) => onFocusOnSelection,
  },
  { keyCodes: [27], call: ({ onEscape }) => onEscape },
  {
    keyCodes: [189],
    when: withCommand,
    call: ({ onZoomOut }, event) => onZoomOut && (() => onZoomOut(event)),
  },
  { keyCodes: [109], call: ({ onZoomOut }, event) => onZoomOut && (() => onZoomOut(event)) },
  { keyCodes: [187], when: withCommand, call: ({ onZoomIn }, event) => onZoomIn && (() => onZoomIn(event)) },
  { keyCodes: [107], call: ({ onZoomIn }, event) => onZoomIn && (() => onZoomIn(event)) },
  { keyCodes: [49, 97], when: withShift, call: ({ onShift1 }) => onShift1 },
  { keyCodes: [50, 98], when: withShift, call: ({ onShift2 }) => onShift2 },
  { keyCodes: [51, 99], when: withShift, call: ({ onShift3 }) => onShift3 },
];

// Asked through the element's own window: the element may live in a pop-out window.
const isTyping = (target: EventTarget | null) =>
  target !== null &&
  'closest' in target &&
  typeof target.closest === 'function' &&
  target.closest('textarea, input, [contenteditable="true"]') !== null;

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

  setShortcutCallback<Name extends keyof ShortcutCallbacks>(name: Name, callback: ShortcutCallbacks[Name]) {
    this.#callbacks[name] = callback;
  }

  onKeyDown = (event: KeyPress): void => {
    this.#copyModifiers(event);
    if (this.#isActive?.() === false || isTyping(event.target)) return;
    if (event.keyCode === spaceBar) this.#holdSpace(event, true);

    for (const { keyCodes, when, call } of bindings) {
      if (!keyCodes.includes(event.keyCode) || when?.(event) === false) continue;
      const callback = call(this.#callbacks, event);
      if (!callback) continue;
      event.preventDefault();
      callback();
    }
  };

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

  shouldCloneInstances = () => withCommand(this.#held);
  shouldMultiSelect = () => this.#held.shiftKey;
  shouldFollowAxis = () => this.#held.shiftKey;
  shouldStartRectangleSelectionInsteadOfSelecting = () => this.#held.shiftKey;
  shouldNotSnapToGrid = () => this.#held.altKey;
  shouldResizeProportionally = () => this.#held.shiftKey;
  shouldScrollHorizontally = () => this.#held.altKey;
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
