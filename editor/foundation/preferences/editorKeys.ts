interface EditorKeyRecord {
  /** The first one is shown in menus. More modifiers may be held, unless another key needs them. */
  shortcuts: readonly string[];
  /** Only without further modifiers. */
  isExact?: boolean;
  /** Users can choose the same keys for a command. */
  canBeTaken?: boolean;
}

/** The keys that work in every editor, and that users can't change, by what an `EditorKeyboardHandler` calls. */
const editorKeys = {
  onCopy: { shortcuts: ['CmdOrCtrl+KeyC'] },
  onCut: { shortcuts: ['CmdOrCtrl+KeyX'] },
  onPaste: { shortcuts: ['CmdOrCtrl+KeyV'] },
  onDuplicate: { shortcuts: ['CmdOrCtrl+KeyD'] },
  onDelete: { shortcuts: ['Delete', 'Backspace'] },
  onRename: { shortcuts: ['F2'], canBeTaken: true },
  onGroupInFolder: { shortcuts: ['CmdOrCtrl+KeyG'], canBeTaken: true },
  onSelectAll: { shortcuts: ['CmdOrCtrl+KeyA'] },
  onDeselectAll: { shortcuts: ['CmdOrCtrl+Shift+KeyA'], canBeTaken: true },
  onUndo: { shortcuts: ['CmdOrCtrl+KeyZ'] },
  onRedo: { shortcuts: ['CmdOrCtrl+Shift+KeyZ', 'CmdOrCtrl+KeyY'] },
  onSearch: { shortcuts: ['CmdOrCtrl+KeyF'], isExact: true },
  onFocusOnSelection: { shortcuts: ['KeyF'], isExact: true, canBeTaken: true },
  onZoomIn: { shortcuts: ['CmdOrCtrl+Equal', 'NumpadAdd'] },
  onZoomOut: { shortcuts: ['CmdOrCtrl+Minus', 'NumpadSubtract'] },
  onShift1: { shortcuts: ['Shift+Digit1', 'Shift+Numpad1'], canBeTaken: true },
  onShift2: { shortcuts: ['Shift+Digit2', 'Shift+Numpad2'], canBeTaken: true },
  onShift3: { shortcuts: ['Shift+Digit3', 'Shift+Numpad3'], canBeTaken: true },
} satisfies Record<string, EditorKeyRecord>;

export type EditorKey = keyof typeof editorKeys;

export const editorKeyRecords = Object.entries(editorKeys) as [EditorKey, EditorKeyRecord][];
