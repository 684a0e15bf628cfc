/*
 * Reads and changes the font size that sheets share, through a stored preference.
 */
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { clamp } from '@foundation/numbers';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';

const [smallest, largest] = [1, 50];

/** The zoom level is the font size of every sheet, in pixels. */
export function useZoom() {
  const { eventsSheetZoomLevel } = codeEditorPreferences;
  const level = usePreference(eventsSheetZoomLevel);
  const { set: setPreference } = usePreferences();
  return {
    canZoomIn: level < largest,
    canZoomOut: level > smallest,
    // Steps past an end stay on it: at 50, a step of 1 gives clamp(51, 1, 50) = 50.
    zoomBy: (step: number) => setPreference(eventsSheetZoomLevel, clamp(level + step, smallest, largest)),
  };
}
