import { clamp } from '@foundation/numbers';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useContext } from 'react';

const [smallest, largest] = [1, 50];

/** The zoom level is the font size of every sheet, in pixels. */
export function useZoom() {
  const { values, setEventsSheetZoomLevel } = useContext(PreferencesContext);
  const level = values.eventsSheetZoomLevel;
  return {
    canZoomIn: level < largest,
    canZoomOut: level > smallest,
    zoomBy: (step: number) => setEventsSheetZoomLevel(clamp(level + step, smallest, largest)),
  };
}
