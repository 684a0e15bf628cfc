/*
 * Turns key presses in a sheet into its commands, search, selection and zoom changes. One keyboard
 * handler is built lazily and kept, so its callbacks read `sheet.state` when a key arrives.
 */
import { getEditorKeyCallbacks } from '@editor/commands/actions';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import type { KeyboardEvent } from 'react';
import { sheetActions, sheetCommands } from '../commands';
import type { Sheet } from './model/Sheet';
import { closeSearchPanel } from './operations/search';
import { deselectAll } from './operations/select';
import { useZoom } from './useZoom';

/** The keys that every editor has. Users can change the others, which the frame handles. */
export function useSheetKeys(sheet: Sheet): (event: KeyboardEvent) => void {
  const { zoomBy } = useZoom();
  // Stable because the kept handler would otherwise go on calling the `zoomBy` of the first
  // render, which counts from the level of that time.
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
          ...getEditorKeyCallbacks({ ...sheetCommands, ...sheetActions }, sheet),
          // Listed after the spread, so these entries win over commands of the same name.
          onEscape: () => (sheet.state.showSearchPanel ? closeSearchPanel(sheet) : deselectAll(sheet)),
          onZoomIn: (event) => zoom(event, 1),
          onZoomOut: (event) => zoom(event, -1),
        },
      }),
  ).onKeyDown;
}
