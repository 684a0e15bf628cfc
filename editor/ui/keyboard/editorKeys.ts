import type { ShortcutCallbacks } from './EditorKeyboardHandler';

/** How menus and tooltips write the keys that `EditorKeyboardHandler` handles, by their callback. */
export const editorKeyAccelerators = {
  onCopy: 'CmdOrCtrl+C',
  onCut: 'CmdOrCtrl+X',
  onPaste: 'CmdOrCtrl+V',
  onDuplicate: 'CmdOrCtrl+D',
  onDelete: 'Delete',
  onRename: 'F2',
  onGroupInFolder: 'CmdOrCtrl+G',
  onSelectAll: 'CmdOrCtrl+A',
  onDeselectAll: 'CmdOrCtrl+Shift+A',
  onUndo: 'CmdOrCtrl+Z',
  onRedo: 'CmdOrCtrl+Shift+Z',
  onSearch: 'CmdOrCtrl+F',
  onFocusOnSelection: 'F',
  onZoomIn: 'CmdOrCtrl+=',
  onZoomOut: 'CmdOrCtrl+-',
  onShift1: 'Shift+num1',
  onShift2: 'Shift+num2',
  onShift3: 'Shift+num3',
} satisfies { [Name in keyof ShortcutCallbacks]?: string };

export type EditorKey = keyof typeof editorKeyAccelerators;
