/** Zooming and scrolling, on the canvas or in the in-game editor, whichever is shown. */
import { zoomInFactor, zoomOutFactor } from '@foundation/zoom';
import type { CanvasPoint } from '../geometry/ViewPosition';
import { getInitialZoomFactor } from '../model/instancesEditorSettings';
import type { SceneEditor, ViewCommand } from '../model/SceneEditor';
import { getReferenceArea } from '../model/SceneTarget';

/**
 * Exactly one side gets the command: the in-game editor as plain data when it is shown, the canvas
 * through the callback otherwise.
 */
function run(editor: SceneEditor, command: ViewCommand, onCanvas: () => void): void {
  if (editor.shownInGameEditor) editor.shownInGameEditor.runViewCommand(command);
  else onCanvas();
}

export const setZoomFactor = (editor: SceneEditor, zoom: number): void =>
  run(editor, { name: 'setZoom', zoom }, () => editor.view.setZoomFactor(zoom));

/**
 * The in-game editor is sent the bare factor, because the current zoom read here is that of the
 * canvas.
 */
const zoomBy = (editor: SceneEditor, zoomFactor: number): void =>
  run(editor, { name: 'zoomBy', zoomFactor }, () =>
    editor.view.setZoomFactor(editor.view.getZoomFactor() * zoomFactor),
  );

export const zoomIn = (editor: SceneEditor): void => zoomBy(editor, zoomInFactor);
export const zoomOut = (editor: SceneEditor): void => zoomBy(editor, zoomOutFactor);

export const zoomToInitialPosition = (editor: SceneEditor): void =>
  run(editor, { name: 'zoomToInitialPosition' }, () => {
    // The longer side of the reference area decides the zoom, so an area of 800 by 600 is judged
    // by 800.
    const area = getReferenceArea(editor.target);
    editor.view.setZoomFactor(getInitialZoomFactor(Math.max(area.width(), area.height())));
    editor.view.scrollTo(area.center());
  });

export const zoomToFitContent = (editor: SceneEditor): void =>
  run(editor, { name: 'zoomToFitContent' }, () => {
    // Without a box to measure, the view stays as it is.
    const box = editor.measurer.getContentAABB();
    if (box) editor.view.fitToRectangle(box);
  });

export const zoomToFitSelection = (editor: SceneEditor): void =>
  run(editor, { name: 'zoomToFitSelection' }, () => {
    const box = editor.measurer.getAABBOf(editor.instancesSelection.getSelectedInstances());
    // A selection with no width or no height gives nothing to fit to, so the zoom is left alone.
    if (box && box.width() > 0 && box.height() > 0) editor.view.fitToRectangle(box);
  });

/** The middle of the canvas; with the drawer of small windows open, of the part above it. */
export function getFocusPoint({ view, display, state }: SceneEditor): CanvasPoint {
  const isDrawerOpen = display?.name === 'swipeableDrawer' && state.shownPanels.length > 0;
  // On a canvas of 800 by 600 this is (400, 300), or (400, 150) with the drawer open: the middle
  // of the upper half.
  return { x: view.getWidth() / 2, y: view.getHeight() / (isDrawerOpen ? 4 : 2) };
}

export function focusOnSelection(editor: SceneEditor): void {
  // The last instance in the selection counts; with an empty selection neither view is touched.
  const last = editor.instancesSelection.getSelectedInstances().at(-1);
  if (!last) return;
  run(editor, { name: 'centerViewOnLastSelectedInstance' }, () =>
    editor.view.pin(editor.measurer.getInstanceAABB(last).center(), getFocusPoint(editor)),
  );
}
