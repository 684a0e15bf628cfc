import type { InGameEditorSettings } from '../options';

/** The editor's callbacks for mouse and keyboard input. Positions are in pixels of the iframe. */
export interface EditorActions {
  select(x: number, y: number, isAdding: boolean): void;
  openContextMenu(x: number, y: number): void;
  /** In fractions of the iframe's height. */
  turnCamera(x: number, y: number): void;
  panCamera(x: number, y: number): void;
  zoomBy(factor: number): void;
  /** Once for each frame that its keys are held down. */
  fly(right: number, up: number, forward: number): void;
  setMode(mode: 'translate' | 'rotate' | 'scale'): void;
  focusOnSelection(): void;
  orbitAroundSelection(): void;
  deleteSelection(): void;
  /** At the pointer, if that is over the game. */
  paste(pointer: [x: number, y: number] | null): void;
  leaveGrid(isFree: boolean): void;
  /** Whether the gizmo captures the mouse. */
  isHandleHeld(): boolean;
  /** For the parent page. */
  send(command: string, payload?: object): void;
}

const prefix = 'IN_GAME_EDITOR_';
const movements: Record<string, [right: number, up: number, forward: number]> = {
  MOVE_CAMERA_FORWARD: [0, 0, 1],
  MOVE_CAMERA_BACKWARD: [0, 0, -1],
  MOVE_CAMERA_LEFT: [-1, 0, 0],
  MOVE_CAMERA_RIGHT: [1, 0, 0],
  MOVE_CAMERA_UP: [0, 1, 0],
  MOVE_CAMERA_DOWN: [0, -1, 0],
};
/** Those that the editor's page carries out. */
const pageCommands: Record<string, string> = {
  'CmdOrCtrl+KeyZ': 'undo',
  'CmdOrCtrl+KeyY': 'redo',
  'CmdOrCtrl+Shift+KeyZ': 'redo',
  'CmdOrCtrl+KeyC': 'copy',
  'CmdOrCtrl+KeyX': 'cut',
};

/** As the editor writes shortcuts. */
function describeShortcut({ code, metaKey, ctrlKey, shiftKey, altKey }: KeyboardEvent): string {
  const modifiers = [metaKey || ctrlKey ? 'CmdOrCtrl+' : '', shiftKey ? 'Shift+' : '', altKey ? 'Alt+' : ''];
  return modifiers.join('') + code;
}

/** A press that moves less far than this is a click. */
const clickDistance = 4;

export class EditorInput {
  shortcuts: InGameEditorSettings['shortcuts'] = {};
  private readonly heldKeys = new Map<string, [number, number, number]>();
  private pointer: [x: number, y: number] | null = null;
  private press: { x: number; y: number; button: number; isDrag: boolean } | null = null;

  constructor(
    private readonly actions: EditorActions,
    private readonly element: HTMLElement,
  ) {
    window.addEventListener('keydown', (event) => this.onKeyDown(event));
    window.addEventListener('keyup', (event) => {
      this.heldKeys.delete(event.code);
      if (event.key === 'Alt') actions.leaveGrid(false);
    });
    window.addEventListener('blur', () => this.heldKeys.clear());
    element.addEventListener('pointerdown', ({ offsetX: x, offsetY: y, button }) => {
      this.press = actions.isHandleHeld() ? null : { x, y, button, isDrag: false };
    });
    element.addEventListener('pointermove', (event) => this.onPointerMove(event));
    element.addEventListener('pointerup', (event) => this.onPointerUp(event));
    element.addEventListener('pointerleave', () => {
      this.pointer = null;
    });
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    element.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        actions.zoomBy(2 ** (-event.deltaY / 400));
      },
      { passive: false },
    );
  }

  private onKeyDown(event: KeyboardEvent): void {
    const { actions } = this;
    if (event.key === 'Alt') actions.leaveGrid(true);
    const shortcut = describeShortcut(event);
    const command = Object.entries(this.shortcuts).find(([, keys]) => keys === shortcut)?.[0];
    const name = command?.replace(prefix, '') ?? '';
    if (movements[name]) this.heldKeys.set(event.code, movements[name]);
    else if (name === 'TRANSLATE_MODE') actions.setMode('translate');
    else if (name === 'ROTATE_MODE') actions.setMode('rotate');
    else if (name === 'SCALE_MODE') actions.setMode('scale');
    else if (name === 'FOCUS_ON_SELECTION') actions.focusOnSelection();
    else if (name === 'ORBIT_CAMERA') actions.orbitAroundSelection();
    else if (shortcut === 'CmdOrCtrl+KeyV') actions.paste(this.pointer);
    else if (pageCommands[shortcut]) actions.send(pageCommands[shortcut]);
    else if (event.code === 'Delete' || event.code === 'Backspace') actions.deleteSelection();
    else {
      const { metaKey, ctrlKey, altKey, shiftKey, keyCode } = event;
      const keys = { metaKey, ctrlKey, altKey, shiftKey, keyCode };
      actions.send('handleKeyboardShortcutFromInGameEditor', keys);
      return;
    }
    event.preventDefault();
  }
  /** Each frame. */
  update(seconds: number): void {
    for (const [right, up, forward] of this.heldKeys.values())
      this.actions.fly(right * seconds, up * seconds, forward * seconds);
  }

  private onPointerMove({ offsetX, offsetY, movementX, movementY, shiftKey }: PointerEvent): void {
    const { press, element, actions } = this;
    this.pointer = [offsetX, offsetY];
    if (!press) return;
    press.isDrag ||= Math.hypot(offsetX - press.x, offsetY - press.y) > clickDistance;
    if (!press.isDrag) return;
    const [x, y] = [movementX / element.clientHeight, movementY / element.clientHeight];
    if (press.button === 2 && !shiftKey) actions.turnCamera(x, y);
    else if (press.button !== 0) actions.panCamera(x, y);
  }
  private onPointerUp({ offsetX, offsetY, shiftKey, ctrlKey, metaKey }: PointerEvent): void {
    const { press, actions } = this;
    this.press = null;
    if (!press || press.isDrag) return;
    if (press.button === 0) actions.select(offsetX, offsetY, shiftKey || ctrlKey || metaKey);
    if (press.button === 2) actions.openContextMenu(offsetX, offsetY);
  }
}
