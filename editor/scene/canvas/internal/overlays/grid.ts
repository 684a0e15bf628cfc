import type { Rectangle } from '@editor/geometry/Rectangle';
import type { Grid } from '../../../geometry/snapping';
import type { ScenePoint, ViewPosition } from '../../../geometry/ViewPosition';
import type { InstancesEditorSettings } from '../../../model/instancesEditorSettings';
import type { Overlay } from './Overlay';

type Line = [from: ScenePoint, to: ScenePoint];

/** The values `offset + n × step` in a range; where they would lie closer than `minStep`, only every second, fourth… */
function getSteps(from: number, to: number, step: number, offset: number, minStep: number): number[] {
  const stride = step * 2 ** Math.max(0, Math.ceil(Math.log2(minStep / step)));
  const first = Math.ceil((from - offset) / stride);
  const count = Math.floor((to - offset) / stride) - first + 1;
  return Array.from({ length: count }, (_, index) => (first + index) * stride + offset);
}

/** The lines that cross an area of the scene, at least `minStep` apart. */
export function getGridLines(area: Rectangle, grid: Grid, minStep: number): Line[] {
  const { left, top, right, bottom } = area;
  const { gridWidth, gridHeight, gridOffsetX, gridOffsetY } = grid;
  if (!(gridWidth > 0 && gridHeight > 0)) return [];
  const line = (x1: number, y1: number, x2: number, y2: number): Line => [
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ];
  if (grid.gridType === 'rectangular')
    return [
      ...getSteps(left, right, gridWidth, gridOffsetX, minStep).map((x) => line(x, top, x, bottom)),
      ...getSteps(top, bottom, gridHeight, gridOffsetY, minStep).map((y) => line(left, y, right, y)),
    ];

  // Each diagonal is named by its X at the top of the area. They pass half a cell beside the diamonds' centres.
  return [1, -1].flatMap((direction) => {
    const slope = (direction * gridWidth) / gridHeight;
    const shift = slope * area.height();
    const offset = gridOffsetX + gridWidth / 2 + slope * (top - gridOffsetY);
    const [from, to] = [Math.min(left, left - shift), Math.max(right, right - shift)];
    return getSteps(from, to, gridWidth, offset, minStep * Math.max(1, Math.abs(slope))).map((x) =>
      line(x, top, x + shift, bottom),
    );
  });
}

/** Closer lines would only tint the scene. */
const minPixelsBetweenLines = 10;

export function drawGrid(overlay: Overlay, view: ViewPosition, settings: InstancesEditorSettings): void {
  if (!settings.grid) return;
  const { context } = overlay;
  context.strokeStyle = `#${settings.gridColor.toString(16).padStart(6, '0')}`;
  context.globalAlpha = settings.gridAlpha;
  for (const line of getGridLines(
    view.getVisibleArea(),
    settings,
    view.toSceneScale(minPixelsBetweenLines),
  )) {
    context.beginPath();
    for (const { x, y } of line.map((point) => view.toCanvasCoordinates(point)))
      context.lineTo(overlay.align(x), overlay.align(y));
    context.stroke();
  }
  context.globalAlpha = 1;
}
