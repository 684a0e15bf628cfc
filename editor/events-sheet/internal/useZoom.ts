import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { clamp } from '@foundation/numbers';
import { usePreference, useSetPreference } from '@foundation/preferences/usePreference';

const [smallest, largest] = [1, 50];

/** The zoom level is the font size of every sheet, in pixels. */
export function useZoom() {
  const { eventsSheetZoomLevel } = codeEditorPreferences;
  const level = usePreference(eventsSheetZoomLevel);
  const setPreference = useSetPreference();
  return {
    canZoomIn: level < largest,
    canZoomOut: level > smallest,
    zoomBy: (step: number) => setPreference(eventsSheetZoomLevel, clamp(level + step, smallest, largest)),
  };
}
