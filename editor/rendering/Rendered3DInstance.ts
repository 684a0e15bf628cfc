import type { InitialInstance, ObjectConfiguration, Project } from '@core/library';
import type { Container } from 'pixi.js';
import type { Object3D } from 'three';
import type { CanvasResourcesLoader } from './CanvasResourcesLoader';
import { type GetPropertyOverridings, InstanceRenderer } from './InstanceRenderer';

/** The base of the renderers that draw a 3D object, and beside it a 2D one that stands for it on the flat canvas. */
export class Rendered3DInstance<
  Configuration extends ObjectConfiguration = ObjectConfiguration,
> extends InstanceRenderer<Configuration> {
  protected _canvas3DObject: Object3D | null = null;

  constructor(
    project: Project,
    instance: InitialInstance,
    associatedObjectConfiguration: Configuration,
    canvasContainer: Container,
    /** Null on a canvas without 3D rendering. */
    protected readonly _canvas3DGroup: Object3D | null,
    canvasResourcesLoader: typeof CanvasResourcesLoader,
    getPropertyOverridings: GetPropertyOverridings | null = null,
  ) {
    super(
      project,
      instance,
      associatedObjectConfiguration,
      canvasContainer,
      canvasResourcesLoader,
      getPropertyOverridings,
    );
  }

  isRenderedIn3D(): boolean {
    return true;
  }
  getCanvas3DObject(): Object3D | null {
    return this._canvas3DObject;
  }
  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this._canvas3DObject?.removeFromParent();
  }

  getCenterZ(): number {
    return this.getDepth() / 2;
  }
  getCustomDepth(): number {
    return this._instance.getCustomDepth();
  }
  override getDepth(): number {
    return this._instance.hasCustomDepth() ? this.getCustomDepth() : this.getDefaultDepth();
  }
  override getDefaultDepth(): number {
    return 32;
  }

  /** Makes a 3D object the one of this renderer, and puts it into the 3D group. */
  protected setCanvas3DObject<View extends Object3D>(view: View): View {
    view.rotation.order = 'ZYX';
    this._canvas3DObject = view;
    this._canvas3DGroup?.add(view);
    return view;
  }

  /** Puts the 3D object's own origin on the center of the instance, and turns it like the instance. */
  protected place3DAtCenter(view: Object3D): void {
    const instance = this._instance;
    const { toRad } = InstanceRenderer;
    view.position.set(
      instance.getX() + this.getCenterX() - this.getOriginX(),
      instance.getY() + this.getCenterY() - this.getOriginY(),
      instance.getZ() + this.getCenterZ() - this.getOriginZ(),
    );
    view.rotation.set(
      toRad(instance.getRotationX()),
      toRad(instance.getRotationY()),
      toRad(instance.getAngle()),
    );
  }

  /** The scale that gives something of size 1 the given size, flipped like the instance. */
  protected get3DScale(
    width = this.getWidth(),
    height = this.getHeight(),
    depth = this.getDepth(),
  ): [x: number, y: number, z: number] {
    // A scale of 0 leaves no normals to light.
    const stretch = (size: number, isFlipped: boolean) => Math.max(size, 0.001) * (isFlipped ? -1 : 1);
    const instance = this._instance;
    return [
      stretch(width, instance.isFlippedX()),
      stretch(height, instance.isFlippedY()),
      stretch(depth, instance.isFlippedZ()),
    ];
  }
}

export type Renderer3DArguments<Configuration extends ObjectConfiguration = ObjectConfiguration> =
  ConstructorParameters<typeof Rendered3DInstance<Configuration>>;
