/*
 * Shows one object to another as if both were in the same container, by converting points to scene
 * coordinates and from there to the viewer's. The center is converted once, in the constructor,
 * while hit boxes are read from the object and converted when they are asked for.
 */
import type { Polygon } from '../collisions/polygons';
import type { Point } from '../scene/Layer';
import { PlacedObject } from './PlacedObject';
import type { RuntimeObject } from './RuntimeObject';
import { type Bounds, fromScene, getBounds, getCorners, placePolygon, toScene } from './sceneCoordinates';

/** An object of another container, in the coordinates of its viewer. It doesn't follow the object. */
export class TransformedObject extends PlacedObject {
  private readonly center: Point;

  constructor(
    private readonly object: RuntimeObject,
    private readonly viewer: RuntimeObject,
  ) {
    super();
    // Field initializers run right after `super()`, so `toViewer` exists here already.
    this.center = this.toViewer(object.getCenterXInScene(), object.getCenterYInScene());
  }
  private readonly toViewer = (x: number, y: number): Point => {
    const inScene = toScene(this.object, x, y);
    return fromScene(this.viewer, inScene.x, inScene.y);
  };
  private readonly fromViewer = (x: number, y: number): Point => {
    const inScene = toScene(this.viewer, x, y);
    return fromScene(this.object, inScene.x, inScene.y);
  };

  /**
   * Nothing to mark: the center stays as it was at construction.
   */
  override markChanged(): void {}
  protected override markMoved(): void {}
  override getCenterX(): number {
    return this.center.x;
  }
  override getCenterY(): number {
    return this.center.y;
  }
  /** Only for the bounds: few of its hit boxes may be needed. */
  protected override getLocalHitBoxes(): readonly Polygon[] {
    const { object } = this;
    const corners = getCorners(object.getLeft(), object.getTop(), object.getRight(), object.getBottom());
    return [placePolygon(corners, this.toViewer)];
  }
  override getHitBoxesAround(...area: Bounds): readonly Polygon[] {
    // The area is turned into the object's own coordinates first. If that rotates it, the bounds
    // around its corners are larger than the area, so boxes may be found that lie just outside,
    // but none are missed.
    const ownArea = getBounds(placePolygon(getCorners(...area), this.fromViewer));
    return this.object.getHitBoxesAround(...ownArea).map((box) => placePolygon(box, this.toViewer));
  }
}
