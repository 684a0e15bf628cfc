import type { InitialInstance } from '@core/library';
import { Rectangle } from '@editor/geometry/Rectangle';
import type { SceneEditor } from '../../../model/SceneEditor';
import { followInstancesSelection } from '../../../operations/selection';
import { selectionColor } from '../overlays/Overlay';
import type { Gesture, Pointer } from './Gesture';

const getLayersLocks = ({ target }: SceneEditor): Set<string> =>
  new Set(
    target.layersContainer.layers
      .filter((layer) => layer.isLocked() || !layer.getVisibility())
      .map(({ name }) => name),
  );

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
  let area: Rectangle | null = null;
  return {
    drag({ inScene }) {
      area = Rectangle.between(start.inScene, inScene);
    },
    release({ shiftKey }) {
      const clicked = pressed?.isAlive ? [pressed] : [];
      editor.instancesSelection.selectInstances({
        instances: area ? editor.measurer.findInside(area) : clicked,
        multiSelect: shiftKey,
        layersLocks: getLayersLocks(editor),
      });
      followInstancesSelection(editor);
    },
    draw(overlay) {
      const style = { line: selectionColor, fill: selectionColor, fillAlpha: 0.1, alpha: 0.8 };
      if (area) overlay.drawBoxes([editor.view.toCanvasRectangle(area)], style);
    },
  };
}
