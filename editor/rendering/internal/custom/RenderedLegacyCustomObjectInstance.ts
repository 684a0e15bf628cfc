/*
 * Draws a custom object whose children have no instances of their own. The constructor makes a
 * renderer and an instance for each child object, and reads the layouts once. Each update
 * refreshes the renderers, writes a position and size into the instances from the layouts, then
 * hands over to the placing inherited from the base class. The first child in the list serves as
 * reference: it is laid out before the others, and the object's default size and, unless the
 * configuration states one, its origin come from it.
 */
import type { InitialInstance } from '@core/library';
import type { InstanceRenderer } from '../../InstanceRenderer';
import { Rendered3DInstance } from '../../Rendered3DInstance';
import { CustomObjectRenderer, fallbackSize } from './CustomObjectRenderer';
import {
  type AxisLayout,
  type ChildLayout,
  getLegacyChildLayouts,
  getParentOrigin,
  makeChildLayout,
} from './legacyChildLayouts';

interface Child {
  name: string;
  /** Belongs to no scene: the layout fills it in. */
  instance: InitialInstance;
  /**
   * Read once at construction; later updates reuse it.
   */
  layout: ChildLayout;
  renderer: InstanceRenderer;
}

/** How the layout reads and writes one axis of a child. */
interface AxisAccess {
  position: 'x' | 'y';
  size: 'width' | 'height';
  getOrigin: 'getOriginX' | 'getOriginY';
  getSize: 'getWidth' | 'getHeight';
  getDefaultSize: 'getDefaultWidth' | 'getDefaultHeight';
}
const horizontal: AxisAccess = {
  position: 'x',
  size: 'width',
  getOrigin: 'getOriginX',
  getSize: 'getWidth',
  getDefaultSize: 'getDefaultWidth',
};
const vertical: AxisAccess = {
  position: 'y',
  size: 'height',
  getOrigin: 'getOriginY',
  getSize: 'getHeight',
  getDefaultSize: 'getDefaultHeight',
};

/** Draws one child for each child object, placed by the layout properties of the custom object. */
export class RenderedLegacyCustomObjectInstance extends CustomObjectRenderer {
  /**
   * Undefined on an axis for which the configuration states no origin; the reference child decides
   * there.
   */
  private readonly proportionalOrigin = getParentOrigin(this._associatedObjectConfiguration);
  /**
   * Must stay above the two fields below, which are initialised from it in turn.
   */
  private readonly children = this.makeChildren();
  /** The last child object: it gives the default size and origin, and is the default target of anchors. */
  private readonly reference = this.children[0]?.renderer;
  /**
   * Stands in when there is no definition or it has no child objects, and fills the whole object.
   */
  private readonly placeholder = this.reference ? null : this.createChild(new vn.InitialInstance(), null);

  private makeChildren(): Child[] {
    const definition = this.getDefinition();
    if (!definition) return [];
    const configuration = this._associatedObjectConfiguration;
    const layouts = getLegacyChildLayouts(definition, configuration);
    // Reversed so that the last child object comes first and becomes the reference.
    return definition
      .getObjects()
      .objects.toReversed()
      .map(({ name }) => {
        const instance = new vn.InitialInstance();
        // Without any layout property, a child is shown and fills the object, as its margins count
        // as 0.
        const layout = layouts.get(name) ?? makeChildLayout();
        const renderer = this.createChild(instance, configuration.getChildObjectConfiguration(name));
        // A hidden child only leaves the display: it stays in the list, so it is still laid out
        // and others can be anchored to it.
        if (!layout.isShown) {
          renderer.getCanvasObject()?.removeFromParent();
          if (renderer instanceof Rendered3DInstance) renderer.getCanvas3DObject()?.removeFromParent();
        }
        return { name, instance, layout, renderer };
      });
  }

  override update(): void {
    // Default sizes depend on files, which may have been loaded since.
    for (const { renderer } of this.children) renderer.update();
    for (const child of this.children) this.layOutChild(child);
    if (this.placeholder) {
      Object.assign(this.placeholder.getInstance(), {
        customSize: true,
        width: this.getWidth(),
        height: this.getHeight(),
      });
      this.placeholder.update();
    }
    // The scale is 1 because the layout has already used the object's current size.
    this.placeChildren([this.getCenterX(), this.getCenterY(), this.getCenterZ()], [1, 1, 1]);
  }

  private layOutChild(child: Child): void {
    const { instance, layout, renderer } = child;
    this.layOutAxis(child, layout.horizontalLayout, horizontal);
    this.layOutAxis(child, layout.verticalLayout, vertical);
    instance.setHasCustomDepth(true);
    instance.setCustomDepth(this.getDepth());
    // The height read below must be the one that results from the new width. The shift doesn't add
    // up over updates, since the layout writes y anew each time. With a height of 100 and a text
    // 40 high, y grows by 30.
    renderer.update();
    if (layout.verticalLayout.anchorOrigin !== undefined) return;
    // A text doesn't stretch: it is centered between its margins.
    instance.y += (instance.height - (renderer.getCanvasObject()?.height ?? instance.height)) / 2;
    renderer.update();
  }

  private layOutAxis({ instance, renderer }: Child, layout: AxisLayout, axis: AxisAccess): void {
    let start = layout.minSideAbsoluteMargin ?? 0;
    // A width of 200 with margins of 10 and 20 gives a start of 10 and a size of 170. An anchor
    // replaces both values.
    let size = this[axis.getSize]() - (layout.maxSideAbsoluteMargin ?? 0) - start;
    if (layout.anchorOrigin !== undefined) {
      const target = (
        this.children.find(({ name }) => name === layout.anchorTargetObject) ?? this.children[0]!
      ).renderer;
      const targetSize = target[axis.getSize]();
      // A target that is 200 wide and 100 by default doubles the child's default size. A default
      // of 0 is replaced by 1 to avoid dividing by zero.
      const scale = layout.isScaledProportionally ? targetSize / (target[axis.getDefaultSize]() || 1) : 1;
      size = renderer[axis.getDefaultSize]() * scale;
      // A child that is its own target would move a little further at each update.
      const targetStart =
        target === renderer ? 0 : target.getInstance()[axis.position] - target[axis.getOrigin]();
      // With a target from 0 to 200, both anchors at 0.5, a delta of 5 and a child of 40, this is
      // 0 + 5 + 100 - 20 = 85.
      start =
        targetStart +
        (layout.anchorDelta ?? 0) +
        (layout.anchorTarget ?? 0) * targetSize -
        layout.anchorOrigin * size;
    }
    instance.customSize = true;
    instance[axis.size] = size;
    // The start is an edge, but the position is that of the origin. The size is written first
    // because an origin can depend on it.
    instance[axis.position] = start + renderer[axis.getOrigin]();
  }

  override resetInstanceRenderersFor(objectName: string): void {
    for (const { renderer } of this.children) renderer.resetInstanceRenderersFor(objectName);
  }

  protected getChildRenderers(): InstanceRenderer[] {
    return this.placeholder ? [this.placeholder] : this.children.map(({ renderer }) => renderer);
  }

  override getDefaultWidth(): number {
    return this.reference?.getDefaultWidth() ?? fallbackSize;
  }
  override getDefaultHeight(): number {
    return this.reference?.getDefaultHeight() ?? fallbackSize;
  }
  override getDefaultDepth(): number {
    return this.reference instanceof Rendered3DInstance ? this.reference.getDefaultDepth() : fallbackSize;
  }
  /**
   * A reference 64 wide with its origin at 16 gives 0.25, thus 50 for an object 200 wide. A stated
   * proportion of 0 is kept.
   */
  override getOriginX(): number {
    const { reference } = this;
    return (
      (this.proportionalOrigin.X ?? ratio(reference?.getOriginX(), reference?.getWidth())) * this.getWidth()
    );
  }
  override getOriginY(): number {
    const { reference } = this;
    return (
      (this.proportionalOrigin.Y ?? ratio(reference?.getOriginY(), reference?.getHeight())) * this.getHeight()
    );
  }
  override getOriginZ(): number {
    const { reference } = this;
    return (
      (this.proportionalOrigin.Z ?? ratio(reference?.getOriginZ(), reference?.getDepth())) * this.getDepth()
    );
  }
}

/**
 * Gives 0 for a missing reference or one without size, so the origin is then the minimum edge.
 */
const ratio = (part = 0, whole = 0): number => (whole ? part / whole : 0);
