/*
 * Holds the children of one custom object and links their coordinates, layers and frame steps to
 * it. Points go through the owner in both directions: from the screen to the owner's layer and
 * then inside, or the other way round. Since that layer can be an inner one itself, nested objects
 * are resolved step by step up to the scene. Children are declared on construction but created in
 * `start`, and changes to them are reported to the owner.
 */
import type { InstanceData, LayerData, VariantData } from '@core/tables/savedFormat';
import type { RuntimeGame } from '../../game/RuntimeGame';
import { reportError } from '../../reportError';
import { type Area, InstanceContainer } from '../../scene/InstanceContainer';
import { Layer, type Point } from '../../scene/Layer';
import type { RuntimeScene } from '../../scene/RuntimeScene';
import type { RuntimeObject } from '../RuntimeObject';
import { type Bounds, getBounds, getCorners, placePolygon } from '../sceneCoordinates';
import type { CustomRuntimeObject } from './CustomRuntimeObject';

/** A layer inside a custom object: it moves with the object and has no camera of its own. */
class InnerLayer extends Layer {
  constructor(
    container: InstanceContainer,
    data: LayerData,
    private readonly owner: CustomRuntimeObject,
  ) {
    super(container, data);
  }
  override hasCamera(): boolean {
    return false;
  }
  /**
   * Outermost step first: the owner's layer undoes its own view, then the owner undoes its
   * position, angle and scale. `toScreen` takes the same steps backwards.
   */
  override toLayer(x: number, y: number): Point {
    const place = this.owner.getRuntimeLayer().toLayer(x, y);
    return this.owner.toInside(place.x, place.y);
  }
  override toScreen(x: number, y: number): Point {
    const place = this.owner.toOutside(x, y);
    return this.owner.getRuntimeLayer().toScreen(place.x, place.y);
  }
  override getSeenBounds(margin: number): Bounds {
    // All four corners are converted, because a turned owner turns the seen rectangle too; the
    // result is the upright box around them.
    const outside = getCorners(...this.owner.getRuntimeLayer().getSeenBounds(margin));
    return getBounds(placePolygon(outside, (x, y) => this.owner.toInside(x, y)));
  }
}

/** The inside of a custom object, where its children live. */
export class CustomObjectContainer extends InstanceContainer {
  constructor(
    readonly owner: CustomRuntimeObject,
    private readonly variant: VariantData,
  ) {
    super();
    // Needs an owner that has read its type and properties: the object data already contains the
    // property values passed to the children.
    this.declareObjects(owner.getChildObjects(variant));
    this.declareLayers(variant.layers ?? []);
  }
  protected override makeLayer(data: LayerData): Layer {
    return new InnerLayer(this, data, this.owner);
  }

  start(): void {
    if (this.isInsideItself())
      reportError(`The children of "${this.owner.name}" can't be created: it is inside of itself.`);
    else this.createInstances(this.getPlacedInstances());
  }
  /** The editor refuses such children, but a custom object can get the name of a deleted one that it still holds. */
  private isInsideItself(): boolean {
    // Goes all the way up, so it also finds a type that holds itself through another one. Variants
    // are compared by identity: the same type with a different variant is allowed, since it has
    // other children.
    for (let outer = this.owner.getParent(); outer; outer = outer.getParent())
      if (outer.children.variant === this.variant) return true;
    return false;
  }
  stepPreEvents(): void {
    this.forEachInstance((object) => object.stepPreEvents());
  }
  stepPostEvents(): void {
    this.forEachInstance((object) => object.stepPostEvents());
    // Comes last, so children that were deleted during these steps are forgotten in the same
    // frame.
    this.forgetDeletedObjects();
  }
  render(): void {
    this.renderObjects();
  }
  unload(): void {
    this.deleteInstances();
  }

  getScene(): RuntimeScene {
    return this.owner.getScene();
  }
  getGame(): RuntimeGame {
    return this.owner.getGame();
  }
  getPlacedInstances(): readonly InstanceData[] {
    return this.variant.instances ?? [];
  }
  getElapsedTime(): number {
    return this.owner.getElapsedTime();
  }
  /**
   * Every inner layer has the same area, that of the owner, so the layer's name doesn't matter.
   */
  getAnchorArea(_layer: string, isOriginal: boolean): Area {
    return this.owner.getInnerArea(isOriginal);
  }
  /** Changes of the children invalidate the parent. */
  override addChangedObject(object: RuntimeObject): void {
    super.addChangedObject(object);
    this.owner.onChildChanged();
  }
  override removeInstance(object: RuntimeObject): void {
    super.removeInstance(object);
    // The owner's hit boxes are made from those of its children, so they change with a deletion
    // too.
    this.owner.onChildChanged();
  }
}
