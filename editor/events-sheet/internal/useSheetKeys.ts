import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import type { KeyboardEvent } from 'react';
import type { Sheet } from './model/Sheet';
import { copySelection, cutSelection, pasteEventsOrInstructions } from './operations/clipboard';
import { deleteSelection } from './operations/events';
import { redo, undo } from './operations/history';
import { closeSearchPanel, toggleSearchPanel } from './operations/search';
import { deselectAll, selectAllEvents } from './operations/select';
import { useZoom } from './useZoom';

/** The shortcuts that can't be reassigned. The others are commands. */
export function useSheetKeys(sheet: Sheet): (event: KeyboardEvent) => void {
  const { zoomBy } = useZoom();
  const zoom = useStableCallback((event: { stopPropagation(): void }, step: number) => {
    // The same keys zoom the whole window.
    event.stopPropagation();
    zoomBy(step);
  });
  return useLazyValue(
    () =>
      new EditorKeyboardHandler({
        isActive: () => !sheet.state.dialog && !sheet.state.inlineEditing,
        shortcutCallbacks: {
          onDelete: () => deleteSelection(sheet),
          onCopy: () => copySelection(sheet),
          onCut: () => cutSelection(sheet),
          onPaste: () => pasteEventsOrInstructions(sheet),
          onSelectAll: () => selectAllEvents(sheet),
          onDeselectAll: () => deselectAll(sheet),
          onUndo: () => undo(sheet),
          onRedo: () => redo(sheet),
          onSearch: () => toggleSearchPanel(sheet),
          onEscape: () => (sheet.state.showSearchPanel ? closeSearchPanel(sheet) : deselectAll(sheet)),
          onZoomIn: (event) => zoom(event, 1),
          onZoomOut: (event) => zoom(event, -1),
        },
      }),
  ).onKeyDown;
}
