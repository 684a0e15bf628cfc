/*
 * Selects instances from a press, either one at once or by a gesture that decides at its release
 * between a click and a rectangle.
 */
import type { InitialInstance } from '@core/library';
import { Rectangle } from '@editor/geometry/Rectangle';
import type { SceneEditor } from '../../../model/SceneEditor';
import { followInstancesSelection, selectOnCanvas } from '../../../operations/selection';
import { selectionColor } from '../overlays/Overlay';
import type { Gesture, Pointer } from './Gesture';

export function selectPressedInstance(editor: SceneEditor, instance: InitialInstance): void {
  editor.instancesSelection.selectInstance({ instance, multiSelect: false });
  followInstancesSelection(editor);
}

/** A drag selects what lies inside a rectangle; a click, the pressed instance or nothing. Shift toggles. */
export function startSelection(
  editor: SceneEditor,
  start: Pointer,
  pressed: InitialInstance | null,
): Gesture {
  // Stays null until the first drag, which is how `release` tells a click from a rectangle.
  let area: Rectangle | null = null;
  return {
    drag({ inScene }) {
      // Spanned anew from the press, so it can shrink or flip to another side.
      area = Rectangle.between(start.inScene, inScene);
    },
    release({ shiftKey }) {
      // The instance may have been deleted since the press; the click then counts as one on
      // nothing.
      const clicked = pressed?.isAlive ? [pressed] : [];
      selectOnCanvas(editor, area ? editor.measurer.findInside(area) : clicked, shiftKey);
    },
    draw(overlay) {
      const style = { line: selectionColor, fill: selectionColor, fillAlpha: 0.1, alpha: 0.8 };
      if (area) overlay.drawBoxes([editor.view.toCanvasRectangle(area)], style);
    },
  };
}
