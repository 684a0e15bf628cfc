import type {
  EventsBasedObject,
  EventsBasedObjectVariant,
  InitialInstance,
  ObjectConfiguration,
} from '@core/library';
import {
  type PropertyMapping,
  propertyMappingsName,
  readPropertyMappings,
} from '@core/tables/propertyMappings';
import { getChildObjectConfigurationForVariant, getVariantOfConfiguration } from '../../customObjectVariants';
import type { InstanceRenderer } from '../../InstanceRenderer';
import { type Edge, getEdgeAnchor, layOutSpan } from './anchoredLayout';
import { CustomObjectRenderer, fallbackSize } from './CustomObjectRenderer';

function getPropertyMappings(definition: EventsBasedObject | undefined): PropertyMapping[] {
  const descriptors = definition?.getPropertyDescriptors();
  return descriptors?.has(propertyMappingsName)
    ? readPropertyMappings(descriptors.get(propertyMappingsName).getChoices().items)
    : [];
}

interface Child {
  configuration: ObjectConfiguration | null;
  /** What the renderer reads. It inherits from the child instance, and the layout shadows the position and size. */
  layoutedInstance: InitialInstance;
  renderer: InstanceRenderer;
}

/** Draws the instances of a custom object's variant: scaled to its size, or laid out by their anchors. */
export class RenderedCustomObjectInstance extends CustomObjectRenderer {
  private readonly children = new Map<InitialInstance, Child>();
  private readonly propertyMappings = getPropertyMappings(this.getDefinition());

  getVariant(): EventsBasedObjectVariant | null {
    const definition = this.getDefinition();
    return definition ? getVariantOfConfiguration(definition, this._associatedObjectConfiguration) : null;
  }

  override update(): void {
    const definition = this.getDefinition();
    const variant = this.getVariant();
    if (!definition || !variant) return;
    const isLaidOut = definition.isInnerAreaFollowingParentSize();

    for (const { renderer } of this.children.values()) renderer.wasUsed = false;
    for (const [zIndex, instance] of getVisibleInstances(variant).entries()) {
      const child = this.getChild(instance, definition, variant);
      child.renderer.wasUsed = true;
      try {
        resetLayout(child.layoutedInstance, instance);
        if (isLaidOut) this.layOutChild(child, variant);
        child.renderer.update();
        const view = child.renderer.getCanvasObject();
        if (view) view.zIndex = zIndex;
      } catch (error) {
        if (!(error instanceof TypeError)) throw error;
        console.error(
          `An error occurred when rendering instance for object ${instance.getObjectName()}:`,
          error,
        );
      }
    }
    for (const [instance, { renderer }] of this.children) if (!renderer.wasUsed) this.forgetChild(instance);

    const getScale = (size: number, defaultSize: number) =>
      isLaidOut || !defaultSize ? 1 : size / defaultSize;
    this.placeChildren(
      [
        this.getCenterX() - this.getOriginX(),
        this.getCenterY() - this.getOriginY(),
        this.getCenterZ() - this.getOriginZ(),
      ],
      [
        getScale(this.getWidth(), this.getDefaultWidth()),
        getScale(this.getHeight(), this.getDefaultHeight()),
        getScale(this.getDepth(), this.getDefaultDepth()),
      ],
    );
  }

  private getChild(
    instance: InitialInstance,
    definition: EventsBasedObject,
    variant: EventsBasedObjectVariant,
  ): Child {
    const name = instance.getObjectName();
    const configuration = getChildObjectConfigurationForVariant(
      name,
      definition,
      this._associatedObjectConfiguration,
      variant,
    );
    const known = this.children.get(instance);
    if (known?.configuration === configuration) return known;
    this.forgetChild(instance);

    const layoutedInstance: InitialInstance = Object.create(instance);
    const mappings = this.propertyMappings.filter(({ childName }) => childName === name);
    const getOverridings = mappings.length > 0 ? () => this.getMappedValues(mappings) : null;
    const renderer = this.createChild(layoutedInstance, configuration, getOverridings);
    const child = { configuration, layoutedInstance, renderer };
    this.children.set(instance, child);
    return child;
  }

  private forgetChild(instance: InitialInstance): void {
    const child = this.children.get(instance);
    if (child) this.removeChild(child.renderer);
    this.children.delete(instance);
  }

  /** What an enclosing custom object hands down comes before the object's own values. */
  private getMappedValues(mappings: PropertyMapping[]): Map<string, string> {
    const overridings = this.getPropertyOverridings();
    const properties = this._associatedObjectConfiguration.getProperties().items;
    const values = new Map<string, string>();
    for (const { childProperty, property } of mappings) {
      const value = overridings?.get(property) ?? properties.get(property)?.getValue();
      if (value !== undefined) values.set(childProperty, value);
    }
    return values;
  }

  private layOutChild(
    { layoutedInstance: instance, renderer }: Child,
    variant: EventsBasedObjectVariant,
  ): void {
    const { minX, minY, maxX, maxY } = variant.area;
    const scaleX = this.getWidth() / (maxX - minX) || 1;
    const scaleY = this.getHeight() / (maxY - minY) || 1;
    if ((scaleX === 1 && scaleY === 1) || !Number.isFinite(scaleX + scaleY)) return;
    const object = variant.getObjects().findObject(instance.getObjectName());
    const getAnchor = (edge: Edge) => getEdgeAnchor(object, instance, edge);
    const anchorsX: [number, number] = [getAnchor('left'), getAnchor('right')];
    const anchorsY: [number, number] = [getAnchor('top'), getAnchor('bottom')];
    if ([...anchorsX, ...anchorsY].every((anchor) => anchor === vn.CustomObjectConfiguration.NoAnchor))
      return;

    // The size that the child has by itself can depend on a file that was just loaded.
    renderer.update();
    const width = renderer.getWidth();
    const height = renderer.getHeight();
    const left = instance.x - renderer.getOriginX();
    const top = instance.y - renderer.getOriginY();
    const spanX = layOutSpan({ min: left, max: left + width }, anchorsX, { min: minX, max: maxX }, scaleX);
    const spanY = layOutSpan({ min: top, max: top + height }, anchorsY, { min: minY, max: maxY }, scaleY);
    const size = { width: spanX.max - spanX.min, height: spanY.max - spanY.min };
    if (Math.abs(size.width - width) + Math.abs(size.height - height) > 1e-6)
      Object.assign(instance, {
        customSize: true,
        width: Math.max(0, size.width),
        height: Math.max(0, size.height),
      });
    instance.x = spanX.min + renderer.getOriginX();
    instance.y = spanY.min + renderer.getOriginY();
  }

  override resetInstanceRenderersFor(objectName: string): void {
    for (const [instance, { renderer }] of this.children)
      if (instance.objectName === objectName) this.forgetChild(instance);
      else renderer.resetInstanceRenderersFor(objectName);
  }

  protected getChildRenderers(): InstanceRenderer[] {
    return Array.from(this.children.values(), ({ renderer }) => renderer);
  }

  private getExtent(axis: 'X' | 'Y' | 'Z'): number {
    const area = this.getVariant()?.area;
    return area ? area[`max${axis}`] - area[`min${axis}`] : fallbackSize;
  }
  /** The point 0 of the variant lies at the position of the instance. */
  private getOrigin(axis: 'X' | 'Y' | 'Z', size: number): number {
    return ((0 - (this.getVariant()?.area[`min${axis}`] ?? 0)) / (this.getExtent(axis) || 1)) * size;
  }
  override getDefaultWidth(): number {
    return this.getExtent('X');
  }
  override getDefaultHeight(): number {
    return this.getExtent('Y');
  }
  override getDefaultDepth(): number {
    return this.getExtent('Z');
  }
  override getOriginX(): number {
    return this.getOrigin('X', this.getWidth());
  }
  override getOriginY(): number {
    return this.getOrigin('Y', this.getHeight());
  }
  override getOriginZ(): number {
    return this.getOrigin('Z', this.getDepth());
  }
}

/** Those that don't start hidden, from the bottom to the top. */
const getVisibleInstances = (variant: EventsBasedObjectVariant): InitialInstance[] =>
  variant
    .getLayers()
    .layers.filter((layer) => layer.getVisibility())
    .flatMap((layer) => variant.getInitialInstances().fromBottomToTop(layer.getName()))
    .filter((instance) => !instance.isHidden());

function resetLayout(
  layoutedInstance: InitialInstance,
  { x, y, customSize, width, height }: InitialInstance,
): void {
  Object.assign(layoutedInstance, { x, y, customSize, width, height });
}
