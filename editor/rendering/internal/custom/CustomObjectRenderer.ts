import type {
  CustomObjectConfiguration,
  EventsBasedObject,
  InitialInstance,
  ObjectConfiguration,
} from '@core/library';
import { Container } from 'pixi.js';
import { Group, type Object3D } from 'three';
import type { GetPropertyOverridings, InstanceRenderer } from '../../InstanceRenderer';
import { Rendered3DInstance, type Renderer3DArguments } from '../../Rendered3DInstance';

export interface ChildRenderers {
  create(
    child: InitialInstance,
    configuration: ObjectConfiguration | null,
    container: Container,
    group: Object3D | null,
    getPropertyOverridings: GetPropertyOverridings | null,
  ): InstanceRenderer;
  /** Must be called for each that was removed. */
  onRemoved(): void;
}

/** The size of a custom object that has nothing to take its size from. */
export const fallbackSize = 48;

/** What the renderers of custom objects with children share: a frame in which the children are drawn. */
export abstract class CustomObjectRenderer extends Rendered3DInstance<CustomObjectConfiguration> {
  protected readonly view = this.setCanvasObject(new Container({ sortableChildren: true }));
  /** Inside the 3D object, which turns and flips around the center. */
  private readonly innerGroup = this._canvas3DGroup && new Group();

  constructor(
    private readonly childRenderers: ChildRenderers,
    ...args: Renderer3DArguments<CustomObjectConfiguration>
  ) {
    super(...args);
    if (this.innerGroup) this.setCanvas3DObject(new Group().add(this.innerGroup));
  }

  /** Undefined when the type was removed while the renderer lives. */
  protected getDefinition(): EventsBasedObject | undefined {
    return this._project.findEventsBasedObject(this._associatedObjectConfiguration.getType());
  }

  override isRenderedIn3D(): boolean {
    return this.getDefinition()?.isRenderedIn3D() ?? false;
  }

  private isTypeIn3D(type: string): boolean {
    return vn.MetadataProvider.getObjectMetadata(this._project.getCurrentPlatform(), type).isRenderedIn3D();
  }

  protected createChild(
    child: InitialInstance,
    configuration: ObjectConfiguration | null,
    getPropertyOverridings: GetPropertyOverridings | null = null,
  ): InstanceRenderer {
    // A 2D object has no place for 3D children, as in games: they are measured, but not shown.
    const isShown = this.isRenderedIn3D() || !configuration || !this.isTypeIn3D(configuration.getType());
    const renderer = this.childRenderers.create(
      child,
      configuration,
      isShown ? this.view : new Container(),
      isShown ? this.innerGroup : null,
      getPropertyOverridings,
    );
    renderer.onChanged = () => this.notifyChanged();
    return renderer;
  }

  protected removeChild(renderer: InstanceRenderer): void {
    renderer.onRemovedFromScene();
    this.childRenderers.onRemoved();
    if (!renderer._wasDestroyed)
      console.error(
        'Rendered instance (of a custom object) was not marked as destroyed by onRemovedFromScene - verify the implementation.',
        renderer,
      );
  }

  /**
   * Places the children's frame.
   *
   * @param center the center of the instance, in scene units from the point 0 of the children
   * @param scale of the children
   */
  protected placeChildren(
    [centerX, centerY, centerZ]: [number, number, number],
    [scaleX, scaleY, scaleZ]: [number, number, number],
  ): void {
    const { view, innerGroup, _canvas3DObject: group } = this;
    view.pivot.set(centerX / (scaleX || 1), centerY / (scaleY || 1));
    this.placeAtCenter(view, scaleX, scaleY);
    if (this.isRenderedIn3D()) view.alpha = 1;
    if (!group || !innerGroup) return;
    this.place3DAtCenter(group);
    group.scale.set(...this.get3DScale(1, 1, 1));
    innerGroup.position.set(-centerX, -centerY, -centerZ);
    innerGroup.scale.set(scaleX, scaleY, scaleZ);
  }

  protected abstract getChildRenderers(): Iterable<InstanceRenderer>;

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    for (const renderer of this.getChildRenderers()) this.removeChild(renderer);
    this.view.destroy();
  }
}
