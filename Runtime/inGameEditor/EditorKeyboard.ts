import type { InGameEditorSettings } from '../options';

/** The editor's callbacks for the keyboard. */
export interface KeyboardActions {
  /** Once for each frame that its keys are held down. */
  fly(right: number, up: number, forward: number): void;
  setMode(mode: 'translate' | 'rotate' | 'scale'): void;
  focusOnSelection(): void;
  orbitAroundSelection(): void;
  deleteSelection(): void;
  paste(): void;
  /** Takes back the drag that is going on, or else the selection. */
  escape(): void;
  leaveGrid(isFree: boolean): void;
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
/** The commands that the editor's page carries out. */
const pageCommands: Record<string, string> = {
  'CmdOrCtrl+KeyZ': 'undo',
  'CmdOrCtrl+KeyY': 'redo',
  'CmdOrCtrl+Shift+KeyZ': 'redo',
  'CmdOrCtrl+KeyC': 'copy',
  'CmdOrCtrl+KeyX': 'cut',
  'CmdOrCtrl+KeyD': 'duplicate',
  'CmdOrCtrl+Equal': 'zoomIn',
  'CmdOrCtrl+Shift+Equal': 'zoomIn',
  NumpadAdd: 'zoomIn',
  'CmdOrCtrl+Minus': 'zoomOut',
  NumpadSubtract: 'zoomOut',
  'Shift+Digit1': 'zoomToFitSelection',
  'Shift+Digit2': 'zoomToInitialPosition',
  'Shift+Digit3': 'zoomToFitContent',
};

/** As the editor writes shortcuts. */
function describeShortcut({ code, metaKey, ctrlKey, shiftKey, altKey }: KeyboardEvent): string {
  const modifiers = [metaKey || ctrlKey ? 'CmdOrCtrl+' : '', shiftKey ? 'Shift+' : '', altKey ? 'Alt+' : ''];
  return modifiers.join('') + code;
}

export class EditorKeyboard {
  shortcuts: InGameEditorSettings['shortcuts'] = {};
  private readonly heldKeys = new Map<string, [number, number, number]>();

  constructor(private readonly actions: KeyboardActions) {
    window.addEventListener('keydown', (event) => this.onKeyDown(event));
    window.addEventListener('keyup', (event) => {
      this.heldKeys.delete(event.code);
      // macOS doesn't report the keys that were released while Command was held.
      if (event.key === 'Meta') this.heldKeys.clear();
      if (event.key === 'Alt') actions.leaveGrid(false);
    });
    window.addEventListener('blur', () => {
      this.heldKeys.clear();
      actions.leaveGrid(false);
    });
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
    else if (shortcut === 'CmdOrCtrl+KeyV') actions.paste();
    else if (shortcut === 'Escape') actions.escape();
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
}
