import type { InitialInstance, ObjectConfiguration, Project } from '@core/library';
import type { Container } from 'pixi.js';
import type { CanvasResourcesLoader } from './CanvasResourcesLoader';

/** The values that a custom object hands down to a child, by the name of the child's property. */
export type GetPropertyOverridings = () => ReadonlyMap<string, string>;

/**
 * Draws one instance on a canvas of the editor: what `RenderedInstance` and `Rendered3DInstance` have in common.
 *
 * The canvas creates renderers for the instances near the view only, so they must be cheap to create and remove.
 * It calls `update` after each edit and after each file that was loaded.
 */
export abstract class InstanceRenderer<
  Configuration extends ObjectConfiguration | null = ObjectConfiguration | null,
> {
  /** The owner's mark on the renderers that it drew in the current pass. */
  wasUsed = true;
  /** Set by the owner, to hear that the look or the size changed without a call of `update`. */
  onChanged: (() => void) | null = null;
  _wasDestroyed = false;
  protected _canvasObject: Container | null = null;

  constructor(
    protected readonly _project: Project,
    protected readonly _instance: InitialInstance,
    protected readonly _associatedObjectConfiguration: Configuration,
    protected readonly _canvasContainer: Container,
    protected readonly _canvasResourcesLoader: typeof CanvasResourcesLoader,
    protected readonly _getPropertyOverridings: GetPropertyOverridings | null = null,
  ) {}

  static toRad(degrees: number): number {
    return (degrees / 180) * Math.PI;
  }

  abstract isRenderedIn3D(): boolean;

  /** Brings the display objects up to date with the instance, its object and the loaded files. */
  update(): void {}

  /** Detaches the display objects. Subclasses then destroy what they created. */
  onRemovedFromScene(): void {
    this._wasDestroyed = true;
    this._canvasObject?.removeFromParent();
  }

  /** For custom objects: forgets the renderers of the children of that name. */
  resetInstanceRenderersFor(_objectName: string): void {}

  getCanvasObject(): Container | null {
    return this._canvasObject;
  }
  getInstance(): InitialInstance {
    return this._instance;
  }
  getPropertyOverridings(): ReadonlyMap<string, string> | null {
    return this._getPropertyOverridings?.() ?? null;
  }

  /** From the top left corner of the unrotated box to the position of the instance. */
  getOriginX(): number {
    return 0;
  }
  getOriginY(): number {
    return 0;
  }
  getOriginZ(): number {
    return 0;
  }
  /** From the same corner to the point around which the instance turns and flips. */
  getCenterX(): number {
    return this.getWidth() / 2;
  }
  getCenterY(): number {
    return this.getHeight() / 2;
  }

  getCustomWidth(): number {
    return this._instance.getCustomWidth();
  }
  getCustomHeight(): number {
    return this._instance.getCustomHeight();
  }
  getWidth(): number {
    return this._instance.hasCustomSize() ? this.getCustomWidth() : this.getDefaultWidth();
  }
  getHeight(): number {
    return this._instance.hasCustomSize() ? this.getCustomHeight() : this.getDefaultHeight();
  }
  getDepth(): number {
    return 0;
  }
  getDefaultWidth(): number {
    return 32;
  }
  getDefaultHeight(): number {
    return 32;
  }
  getDefaultDepth(): number {
    return 0;
  }

  /** Makes a display object the one of this renderer, and puts it on the canvas. */
  protected setCanvasObject<View extends Container>(view: View): View {
    this._canvasObject = view;
    return this._canvasContainer.addChild(view);
  }

  /** Never below a half: a transparent instance must still be found. */
  protected getAlpha(): number {
    return Math.max(this._instance.getOpacity() / 255, 0.5);
  }

  /**
   * Puts the display object's own origin on the center of the instance, and turns, flips and fades it like the instance.
   */
  protected placeAtCenter(view: Container, scaleX = 1, scaleY = 1): void {
    const instance = this._instance;
    view.position.set(
      instance.getX() + this.getCenterX() - this.getOriginX(),
      instance.getY() + this.getCenterY() - this.getOriginY(),
    );
    view.rotation = InstanceRenderer.toRad(instance.getAngle());
    view.scale.set(instance.isFlippedX() ? -scaleX : scaleX, instance.isFlippedY() ? -scaleY : scaleY);
    view.alpha = this.getAlpha();
  }

  /** To call when asynchronous work of the renderer has changed its look or its size. */
  protected notifyChanged(): void {
    if (!this._wasDestroyed) this.onChanged?.();
  }
}
