/*
 * Draws the editing aids over a rendered scene, using a three.js scene of their own and the camera
 * passed in. showSelection and showArea place edges of one shared unit cube inside a group that
 * mirrors y, while the handles and what add receives stay outside that group. These calls only
 * change state; draw then renders it through the game's renderer.
 */
import {
  type Box3,
  BoxGeometry,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  type PerspectiveCamera,
  Scene,
  Vector3,
} from 'three';
import { TransformControls } from 'three/examples/jsm/controls/TransformControls.js';
import { type RuntimeObject, toRadians } from '../engine';
import type { ThreeGameRenderer } from '../three';
import { isIn3D } from './instanceData';
import { getBox } from './surfaces';

const boxEdges = new EdgesGeometry(new BoxGeometry());
const selectionMaterial = new LineBasicMaterial({ color: 0x3d9bff, depthTest: false });

/** What the editor draws over the scene: the borders of what is selected, and the handles that move it. */
export class Overlay {
  private readonly world = new Scene();
  /** In the coordinates of the scene. */
  private readonly scenery = new Group();
  private readonly area = new LineSegments(boxEdges, new LineBasicMaterial({ color: 0xffd900 }));
  private readonly selection = new Group();
  readonly handles: TransformControls;

  constructor(
    private readonly renderer: ThreeGameRenderer,
    private readonly camera: PerspectiveCamera,
    element: HTMLElement,
  ) {
    // The mirrored parent lets borders take scene coordinates as they are: a center at y 300 ends
    // up at -300 in the world.
    this.scenery.scale.y = -1;
    this.area.visible = false;
    this.scenery.add(this.area, this.selection);
    this.handles = new TransformControls(camera, element);
    this.world.add(this.scenery, this.handles.getHelper());
  }
  add(object: Group): void {
    this.world.add(object);
  }

  showSelection(objects: readonly RuntimeObject[]): void {
    // The borders share their geometry and material, so removing them leaves nothing to dispose
    // of.
    this.selection.clear();
    for (const object of objects) {
      const border = new LineSegments(boxEdges, selectionMaterial);
      if (isIn3D(object)) {
        // From the object and not its mesh, which only follows in the next frame.
        border.position.set(
          object.getCenterXInScene(),
          object.getCenterYInScene(),
          object.getCenterZInScene(),
        );
        const [x, y, z] = [object.getRotationX(), object.getRotationY(), object.getAngle()];
        border.rotation.set(toRadians(x), toRadians(y), toRadians(z), 'ZYX');
        const box = object.getLocalBox();
        // The local box need not be centered on the object, so its center is turned like the
        // object before it is added.
        border.position.add(box.getCenter(new Vector3()).applyEuler(border.rotation));
        box.getSize(border.scale).addScalar(0.01);
      } else fitBox(border, getBox([object]));
      this.selection.add(border);
    }
  }
  /** The inner area of a custom object. */
  showArea(box: Box3 | null): void {
    this.area.visible = box !== null;
    if (box) fitBox(this.area, box);
  }

  draw(): void {
    this.renderer.drawInThree((three) => three.render(this.world, this.camera));
  }
}

function fitBox(border: LineSegments, box: Box3): void {
  box.getCenter(border.position);
  // The edges have side 1, so a size serves directly as scale. A flat box of 100 x 50 x 0 gets
  // 100, 50 and 0.01, because a scale of zero cannot be inverted.
  box.getSize(border.scale).max(new Vector3(0.01, 0.01, 0.01));
}
