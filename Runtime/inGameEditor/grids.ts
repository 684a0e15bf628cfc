import { BufferGeometry, Float32BufferAttribute, LineBasicMaterial, LineSegments, type Vector3 } from 'three';
import type { RuntimeScene } from '../engine';
import type { Surroundings3D } from '../three';
import type { InstancesEditorSettings } from './messages';

/** How many lines a grid has to each side of its middle. */
const lineCount = 60;
/** Lines fade along their length, and not all drivers clip those behind the camera correctly. */
const pieceLength = 10;

/** Squares of size 1 that fade out around the middle. */
function makeGrid(): LineSegments<BufferGeometry, LineBasicMaterial> {
  const points: number[] = [];
  const colors: number[] = [];
  const add = (x: number, y: number) => {
    points.push(x, y, 0);
    colors.push(1, 1, 1, Math.max(0, 1 - Math.hypot(x, y) / lineCount));
  };
  for (let line = -lineCount; line <= lineCount; line++)
    for (let from = -lineCount; from < lineCount; from += pieceLength) {
      add(line, from);
      add(line, from + pieceLength);
      add(from, line);
      add(from + pieceLength, line);
    }
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(points, 3))
    .setAttribute('color', new Float32BufferAttribute(colors, 4));
  const material = new LineBasicMaterial({ vertexColors: true, transparent: true, fog: false });
  return new LineSegments(geometry, material);
}

/** Among the objects, which then cover it whatever other layers there are. */
const addToScene = (scene: RuntimeScene, grid: LineSegments): unknown =>
  (scene.renderer as unknown as Surroundings3D).getLayerGroup('').add(grid);

/** Shows where objects can be moved. */
export class SnappingGrid {
  private readonly grid = makeGrid();

  constructor() {
    // Over what lies flat on the ground.
    this.grid.renderOrder = 1;
  }

  show(scene: RuntimeScene, settings: InstancesEditorSettings, { x, y }: Vector3): void {
    const { grid } = this;
    const { gridWidth = 32, gridHeight = 32, gridOffsetX = 0, gridOffsetY = 0, gridOffsetZ = 0 } = settings;
    grid.visible = (settings.grid ?? false) && gridWidth > 0 && gridHeight > 0;
    if (!grid.visible) return;
    grid.scale.set(gridWidth, gridHeight, 1);
    grid.material.color.setHex(settings.gridColor ?? 0x9eb4ff);
    grid.material.opacity = settings.gridAlpha ?? 0.8;
    const snap = (at: number, size: number, offset: number) =>
      Math.round((at - offset) / size) * size + offset;
    grid.position.set(snap(x, gridWidth, gridOffsetX), snap(y, gridHeight, gridOffsetY), gridOffsetZ);
    addToScene(scene, grid);
  }
}

const getBrightness = (color: number): number =>
  ((color >> 16) & 255) * 0.3 + ((color >> 8) & 255) * 0.6 + (color & 255) * 0.1;

/** Until a scene has a floor, it tells up from down and near from far. */
export class Ground {
  private readonly grid = makeGrid();

  constructor() {
    this.grid.material.opacity = 0.3;
  }

  show(scene: RuntimeScene, isNeeded: boolean, { x, y }: Vector3, distance: number): void {
    const { grid } = this;
    grid.visible = isNeeded;
    if (!isNeeded) return;
    const size = 10 ** Math.round(Math.log10(distance / 10));
    grid.scale.set(size, size, 1);
    // Below what lies flat on the ground.
    grid.position.set(Math.round(x / size) * size, Math.round(y / size) * size, -distance / 500);
    grid.material.color.setHex(getBrightness(scene.backgroundColor) > 127 ? 0x000000 : 0xffffff);
    addToScene(scene, grid);
  }
}
