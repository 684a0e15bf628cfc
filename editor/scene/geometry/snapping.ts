import type { InstancesEditorSettings } from '../model/instancesEditorSettings';
import type { ScenePoint } from './ViewPosition';

export type Grid = Pick<
  InstancesEditorSettings,
  'gridType' | 'gridWidth' | 'gridHeight' | 'gridOffsetX' | 'gridOffsetY'
>;

/** The grid that positions snap to; null while they are only rounded. */
export const getSnappingGrid = (settings: InstancesEditorSettings, noGridSnap = false): Grid | null =>
  settings.grid && settings.snap && !noGridSnap ? settings : null;

export function snapOrRoundPosition({ x, y }: ScenePoint, grid: Grid | null): ScenePoint {
  if (!grid) return { x: Math.round(x), y: Math.round(y) };
  if (grid.gridType === 'isometric') return snapToDiamond({ x, y }, grid);
  return {
    x: snapToStep(x, grid.gridWidth, grid.gridOffsetX),
    y: snapToStep(y, grid.gridHeight, grid.gridOffsetY),
  };
}

const snapToStep = (value: number, step: number, offset: number): number =>
  step > 0 ? Math.round((value - offset) / step) * step + offset : Math.round(value);

/** The centres of the diamonds are the half-cell points whose two indices add up to an even number. */
function snapToDiamond({ x, y }: ScenePoint, grid: Grid): ScenePoint {
  const { gridWidth, gridHeight, gridOffsetX, gridOffsetY } = grid;
  if (gridWidth <= 0 || gridHeight <= 0) return snapOrRoundPosition({ x, y }, null);
  const u = (2 * (x - gridOffsetX)) / gridWidth;
  const v = (2 * (y - gridOffsetY)) / gridHeight;
  let i = Math.round(u);
  let j = Math.round(v);
  if ((i + j) % 2 !== 0) {
    // That is a corner between four diamonds.
    if (Math.abs(u - i) > Math.abs(v - j)) i += u > i ? 1 : -1;
    else j += v > j ? 1 : -1;
  }
  return { x: (i / 2) * gridWidth + gridOffsetX, y: (j / 2) * gridHeight + gridOffsetY };
}
