import type { InstanceData } from '@core/tables/savedFormat';
import { Euler, Group, Matrix4, type PerspectiveCamera, Quaternion, Vector3, type Vector3Like } from 'three';
import type { TransformControls } from 'three/examples/jsm/controls/TransformControls.js';
import { moveChangedInstance } from '../debugger';
import type { RuntimeObject3D } from '../Extensions/3D/A_RuntimeObject3D';
import { type RuntimeObject, toDegrees, toRadians } from '../engine';
import { isIn3D, readInstance } from './instanceData';
import type { InstancesEditorSettings } from './messages';

interface Moved {
  object: RuntimeObject3D;
  before: InstanceData;
  center: Vector3;
  rotation: Quaternion;
  size: Vector3;
}

/** What the typings of the controls lack. Their points are where the pointer was and is, from their middle. */
interface Untyped {
  pointStart: Vector3;
  pointEnd: Vector3;
  pointerDown(pointer: ScreenPoint & { button: number }): void;
}
type ScreenPoint = { x: number; y: number };

const toGrid = (value: number, size = 0, offset = 0): number =>
  size > 0 ? Math.round((value - offset) / size) * size + offset : Math.round(value);

/** Matrices and quaternions leave noise such as 449.9999999999. */
const toHundredths = (value: number): number => Math.round(value * 100) / 100 || 0;
/** To whole cells of the grid, if there is one. */
const resize = (length: number, scale: number, cell = 0): number =>
  Math.abs(scale - 1) < 1e-6 ? length : Math.max(cell || 1, toGrid(length * scale, cell));
const shift = (from = 0, distance: number): number => (distance === 0 ? from : toHundredths(from + distance));
const toRoundDegrees = (radians: number): number => toHundredths(toDegrees(radians));

/** How much of the screen's height the pointer crosses to double all sides. */
const doublingDistance = 0.125;

/** The sine of the angle below which the floor is seen from its side. */
const flattestView = 0.15;

/** Moves, rotates and resizes the selected objects with the gizmo, which works in Y-up coordinates. */
export class Mover {
  readonly pivot = new Group();
  private objects: readonly RuntimeObject3D[] = [];
  private moved: Moved[] = [];
  private start = new Matrix4();
  settings: InstancesEditorSettings = {};
  /** Holding a key disables snapping. */
  isFree = false;

  constructor(
    private readonly handles: TransformControls,
    private readonly onMoving: () => void,
    private readonly onMoved: (objects: readonly RuntimeObject[]) => void,
  ) {
    this.pivot.rotation.order = 'ZYX';
    handles.setRotationSnap(toRadians(1));
    handles.addEventListener('mouseDown', () => this.begin());
    handles.addEventListener('objectChange', () => this.move());
    // The handle in the middle would follow the pointer on the screen, and push objects through the floor.
    handles.addEventListener('axis-changed', ({ value }) => {
      if (value === 'XYZ' && handles.mode === 'translate') handles.axis = this.getSlidingAxes();
    });
    handles.addEventListener('mouseUp', () => {
      const hasMoved = !this.pivot.matrix.equals(this.start);
      this.placePivot();
      if (hasMoved) this.onMoved(this.objects);
    });
  }

  setMode(mode: 'translate' | 'rotate' | 'scale'): void {
    this.handles.setMode(mode);
    // An object grows along its own sides.
    this.handles.setSpace(mode === 'scale' ? 'local' : 'world');
  }

  take(objects: readonly RuntimeObject[]): void {
    const taken = objects.filter(isIn3D);
    const uuids = new Set(taken.map(({ persistentUuid }) => persistentUuid));
    // Nothing would report where the others were left.
    if (this.objects.some(({ persistentUuid }) => !uuids.has(persistentUuid))) this.cancel();
    const areNew = taken.some((object) => !this.objects.includes(object));
    this.objects = taken;
    if (this.objects.length === 0) {
      this.handles.detach();
      return;
    }
    if (this.handles.dragging) {
      // After a reload, the drag goes on with the objects that it has made.
      if (areNew) {
        this.moved = this.describeObjects();
        this.move();
      }
      return;
    }
    this.placePivot();
    this.handles.attach(this.pivot);
  }
  /** In the middle of the objects, rotated like a single one. */
  placePivot(): void {
    const { objects, pivot } = this;
    if (objects.length === 0) return;
    pivot.position.set(0, 0, 0);
    for (const object of objects) pivot.position.add(getCenter(object));
    pivot.position.divideScalar(objects.length);
    const [only] = objects.length === 1 ? objects : [];
    if (only) pivot.rotation.set(...getAngles(only), 'ZYX');
    else pivot.rotation.set(0, 0, 0);
    pivot.scale.set(1, 1, 1);
    pivot.updateMatrixWorld();
  }

  /** Along the floor; across the screen, where the floor is seen from its side. */
  private getSlidingAxes(): 'XY' | 'XZ' | 'YZ' {
    const view = this.pivot.position.clone().sub(this.handles.camera.position).normalize();
    if (Math.abs(view.z) > flattestView) return 'XY';
    return Math.abs(view.y) > Math.abs(view.x) ? 'XZ' : 'YZ';
  }
  canSlide(): boolean {
    return this.handles.mode === 'translate' && this.objects.length > 0;
  }
  /** Grabs the objects by their bodies. The controls then follow the pointer until its button is released. */
  startSliding(point: ScreenPoint): void {
    this.handles.axis = this.getSlidingAxes();
    (this.handles as TransformControls & Untyped).pointerDown({ ...point, button: 0 });
  }

  /** Takes back the drag that is going on. Returns whether there was one. */
  cancel(): boolean {
    const { handles } = this;
    if (!handles.dragging) return false;
    handles.reset();
    for (const { object, before } of this.moved) moveChangedInstance(object, readInstance(object), before);
    this.placePivot();
    handles.dragging = false;
    this.onMoving();
    return true;
  }

  private begin(): void {
    this.start.copy(this.pivot.matrix);
    this.moved = this.describeObjects();
  }
  private describeObjects(): Moved[] {
    return this.objects.map((object) => ({
      object,
      before: readInstance(object),
      center: getCenter(object),
      rotation: new Quaternion().setFromEuler(new Euler(...getAngles(object), 'ZYX')),
      size: new Vector3(object.getWidth(), object.getHeight(), object.getDepth()),
    }));
  }

  private move(): void {
    const { pivot, handles } = this;
    if (handles.mode === 'scale' && handles.axis === 'XYZ') pivot.scale.setScalar(this.getUniformScale());
    pivot.updateMatrix();
    const change = pivot.matrix.clone().multiply(this.start.clone().invert());
    if (handles.mode === 'translate') this.translate(new Vector3().setFromMatrixPosition(change));
    else this.turnOrResize(change);
    this.onMoving();
  }
  /** The first object snaps, and the others move as far as it does: they stay together. */
  private translate(dragged: Vector3): void {
    const [first] = this.moved;
    if (!first) return;
    const { x = 0, y = 0, z = 0 } = first.before;
    const snapped = this.snap(x + dragged.x, y - dragged.y, z + dragged.z);
    // A drag along X must not snap or round Y and Z.
    const axes = this.handles.axis ?? '';
    const movedX = axes.includes('X') ? snapped.x - x : 0;
    const movedY = axes.includes('Y') ? snapped.y - y : 0;
    const movedZ = axes.includes('Z') ? snapped.z - z : 0;
    for (const { object, before } of this.moved) {
      object.setPosition(shift(before.x, movedX), shift(before.y, movedY));
      object.setZ(shift(before.z, movedZ));
    }
  }
  private turnOrResize(change: Matrix4): void {
    const turn = new Quaternion().setFromRotationMatrix(new Matrix4().extractRotation(change));
    // The handle in the middle keeps the proportions, and several objects keep theirs to each other.
    const isSnapping = this.moved.length === 1 && this.handles.axis !== 'XYZ';
    const { gridWidth, gridHeight, gridDepth } = isSnapping ? this.getGrid() : {};
    for (const { object, center, rotation, size } of this.moved) {
      if (this.handles.mode === 'scale') {
        // Several objects grow along the axes of the scene. In a turned one, that may be another side.
        const sides = change.clone().multiply(new Matrix4().makeRotationFromQuaternion(rotation));
        const { x, y, z } = new Vector3().setFromMatrixScale(sides);
        object.setSize(resize(size.x, x, gridWidth), resize(size.y, y, gridHeight));
        object.setDepth(resize(size.z, z, gridDepth));
      } else setAngles(object, turn.clone().multiply(rotation));
      const { x, y, z } = center.clone().applyMatrix4(change);
      object.setCenterPositionInScene(x, -y);
      object.setCenterZInScene(z);
      object.setPosition(toHundredths(object.getX()), toHundredths(object.getY()));
      object.setZ(toHundredths(object.getZ()));
    }
  }
  /**
   * Grows when the pointer goes up or to the right. The controls would divide by the distance between the press and
   * their middle, which is next to nothing: that is where the handle is.
   */
  private getUniformScale(): number {
    const { camera, pointStart, pointEnd } = this.handles as TransformControls & Untyped;
    const lens = camera as PerspectiveCamera;
    const toUpperRight = new Vector3(1, 1, 0).applyQuaternion(lens.quaternion);
    const distance = lens.position.distanceTo(this.pivot.position);
    const seenHeight = 2 * distance * Math.tan(toRadians(lens.fov / 2));
    const moved = pointEnd.clone().sub(pointStart).dot(toUpperRight) / seenHeight;
    return 2 ** (moved / doublingDistance);
  }
  private getGrid(isFree = this.isFree): InstancesEditorSettings {
    return this.settings.grid && this.settings.snap && !isFree ? this.settings : {};
  }
  /** Without a grid, positions are whole pixels. */
  private snap(x: number, y: number, z: number, isFree?: boolean): Vector3Like {
    const settings = this.getGrid(isFree);
    return {
      x: toGrid(x, settings.gridWidth, settings.gridOffsetX),
      y: toGrid(y, settings.gridHeight, settings.gridOffsetY),
      z: toGrid(z, settings.gridDepth, settings.gridOffsetZ),
    };
  }
  /** Places a new object on a point. */
  put(object: RuntimeObject, { x, y, z }: Vector3, isFree: boolean): void {
    object.setCenterPositionInScene(x, y);
    const snapped = this.snap(object.getX(), object.getY(), z, isFree);
    object.setPosition(snapped.x, snapped.y);
    // It stands on the surface, whatever the grid says.
    if (isIn3D(object)) object.setZ(toHundredths(z + object.getOriginZ()));
  }
}

/** With Y going up. */
export const getCenter = (object: RuntimeObject): Vector3 =>
  new Vector3(
    object.getCenterXInScene(),
    -object.getCenterYInScene(),
    isIn3D(object) ? object.getCenterZInScene() : 0,
  );

/** The mirrored scene rotates the other way around X and Z. */
const getAngles = (object: RuntimeObject3D): [number, number, number] => [
  -toRadians(object.getRotationX()),
  toRadians(object.getRotationY()),
  -toRadians(object.getAngle()),
];
function setAngles(object: RuntimeObject3D, rotation: Quaternion): void {
  const { x, y, z } = new Euler().setFromQuaternion(rotation, 'ZYX');
  object.setRotationX(toRoundDegrees(-x));
  object.setRotationY(toRoundDegrees(y));
  object.setAngle(toRoundDegrees(-z));
}
