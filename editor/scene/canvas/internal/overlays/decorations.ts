/** What the canvas draws above the scene. */
import type { InitialInstance, Layout } from '@core/library';
import { Rectangle } from '@editor/geometry/Rectangle';
import { t } from '@foundation/i18n';
import { roundToDecimals } from '@foundation/numbers';
import type { Handle } from '../../../geometry/handles';
import type { SceneEditor } from '../../../model/SceneEditor';
import { getReferenceArea, is3DObject } from '../../../model/SceneTarget';
import { type Overlay, selectionColor } from './Overlay';

/** Half way from the background to white or black, whichever is further. */
function getBorderColor(layout: Layout | null): string {
  // Without a layout there is no background to contrast with, so a middle grey has to do.
  if (!layout) return '#888888';
  const rgb = [
    layout.getBackgroundColorRed(),
    layout.getBackgroundColorGreen(),
    layout.getBackgroundColorBlue(),
  ];
  // One bright channel is enough to go towards black: (30, 40, 200) gives (15, 20, 100), while
  // (30, 40, 50) gives (142, 147, 152).
  const opposite = rgb.every((channel) => channel < 128) ? 255 : 0;
  return `rgb(${rgb.map((channel) => Math.floor((channel + opposite) / 2)).join()})`;
}

export function drawWindowBorder(overlay: Overlay, { target, view }: SceneEditor): void {
  const boxes = [view.toCanvasRectangle(getReferenceArea(target))];
  // Marks the origin with a cross made of two thin boxes. They are built in canvas pixels, so the
  // cross stays 16 pixels long at any zoom.
  if (target.eventsBasedObjectVariant) {
    const { x, y } = view.toCanvasCoordinates({ x: 0, y: 0 });
    boxes.push(new Rectangle(x - 8, y - 1, x + 8, y + 1), new Rectangle(x - 1, y - 8, x + 1, y + 8));
  }
  overlay.drawBoxes(boxes, { line: getBorderColor(target.layout) });
}

export function drawWindowMask(overlay: Overlay, { target: { project }, view, state }: SceneEditor): void {
  if (!state.instancesEditorSettings.windowMask) return;
  const { x, y } = view.getCenter();
  const [halfWidth, halfHeight] = [
    project.getGameResolutionWidth() / 2,
    project.getGameResolutionHeight() / 2,
  ];
  // Laid out in the scene around the centre of the view, so it follows a pan and scales with the
  // zoom. A resolution of 800 by 600 around (0, 0) spans from (-400, -300) to (400, 300).
  const mask = new Rectangle(x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight);
  overlay.drawBoxes([view.toCanvasRectangle(mask)], { line: 'black' });
}

export function drawSelectedInstances(overlay: Overlay, editor: SceneEditor): void {
  const { view, measurer, instancesSelection } = editor;
  const area = view.getVisibleArea();
  // Measured once and reduced to what is in sight, so a large selection far away costs no drawing.
  const visible = instancesSelection
    .getSelectedInstances()
    .map((instance) => measurer.getInstanceAABB(instance))
    .filter((measured) => area.intersects(measured));
  // A measured box carries its instance, which is how the lock can be read after the measuring.
  const boxesOf = (isLocked: boolean) =>
    visible
      .filter(({ instance }) => instance.isLocked() === isLocked)
      .map((box) => view.toCanvasRectangle(box));

  // Locked instances come second, so their boxes lie above the others where they overlap.
  for (const isLocked of [false, true]) {
    const color = isLocked ? '#bc5753' : selectionColor;
    // While painting, the tiles must show in their own colours.
    const style = editor.state.tileMapTileSelection ? { line: '#000fff' } : { line: color, fill: color };
    overlay.drawBoxes(boxesOf(isLocked), { ...style, fillAlpha: 0.3, alpha: 0.8 });
  }
}

export function drawHandles(overlay: Overlay, handles: readonly Handle[]): void {
  const style = { line: selectionColor, fill: 'white', fillAlpha: 0.9 };
  for (const { name, box } of handles) {
    // All handles but this one are boxes. It is drawn as a circle with the width of its box as the
    // diameter, directly on the context, since `drawBoxes` knows rectangles only.
    if (name !== 'Rotate') {
      overlay.drawBoxes([box], style);
      continue;
    }
    const { context } = overlay;
    context.fillStyle = style.fill;
    context.strokeStyle = style.line;
    context.beginPath();
    context.arc(box.centerX(), box.centerY(), box.width() / 2, 0, 2 * Math.PI);
    context.fill();
    context.stroke();
  }
}

/**
 * A 3D object shows its Z position, any other its Z order. Positions are rounded to two decimals,
 * and an empty layer name is shown as the base layer.
 */
function describeInstance(instance: InitialInstance, is3D: boolean): string[] {
  const [x, y, z] = [instance.x, instance.y, instance.getZ()].map((value) => roundToDecimals(value, 2));
  return [
    instance.objectName,
    `X: ${x}  Y: ${y}${is3D ? `  Z: ${z}` : ''}`,
    t('Layer: {layer}', { layer: instance.layer || t('Base layer') }),
    ...(is3D ? [] : [t('Z order: {zOrder}', { zOrder: String(instance.zOrder) })]),
  ];
}

export function drawHighlightedInstance(
  overlay: Overlay,
  editor: SceneEditor,
  instance: InitialInstance,
): void {
  const { view, measurer, target } = editor;
  const box = view.toCanvasRectangle(measurer.getInstanceAABB(instance));
  overlay.drawBoxes([box], { line: 'black', fill: '#eeeeff', fillAlpha: 0.1, alpha: 0.8 });

  // A selected instance has its rotate handle above it.
  const gap = editor.instancesSelection.isInstanceSelected(instance) ? 46 : 6;
  // Keeps a margin of 4 pixels on both sides. With a view 800 wide and a label 200 wide, `max` is
  // 600: a position of 650 becomes 596 and one of -30 becomes 4. The lower limit is applied last,
  // so a label larger than the view still shows its beginning.
  const keepInside = (position: number, max: number) => Math.round(Math.max(4, Math.min(position, max - 4)));
  overlay.drawLabel(
    describeInstance(instance, is3DObject(target, instance.objectName)),
    { fontSize: 13, align: 'center' },
    (width, height) => ({
      x: keepInside(box.centerX() - width / 2, view.getWidth() - width),
      y: keepInside(box.top - height - gap, view.getHeight() - height),
    }),
  );
}

export function drawHiddenInstances({ context }: Overlay, editor: SceneEditor, icon: HTMLImageElement): void {
  // The width is 0 until the icon has loaded, and for one that failed to load, which `drawImage`
  // would reject with an error. The canvas requests a new frame when the icon arrives.
  if (icon.naturalWidth === 0) return;
  const { view, target, measurer } = editor;
  const area = view.getVisibleArea();
  const hiddenLayers = target.layersContainer.layers
    .filter((layer) => !layer.getVisibility())
    .map(({ name }) => name);
  for (const measured of measurer.getHidden()) {
    // The icon is for instances hidden one by one. Those on a hidden layer get none, or switching
    // off a layer would fill the canvas with icons.
    if (!area.intersects(measured) || hiddenLayers.includes(measured.instance.layer)) continue;
    // Half the diagonal of the instance, in canvas pixels.
    const radius = (Math.hypot(measured.width(), measured.height()) * view.getZoomFactor()) / 2;
    // Grows with the instance between 10 and 24 pixels but never beyond the radius. A box of 30 by
    // 40 has a radius of 25 at zoom 1 and gets an icon of 10; at zoom 0.1 the radius of 2.5 is the
    // limit, and the icon is left out as too small.
    const size = Math.min(Math.max(0.4 * radius, 10), 24, radius);
    const { x, y } = view.toCanvasCoordinates(measured.center());
    if (size >= 4) context.drawImage(icon, x - size / 2, y - size / 2, size, size);
  }
}
