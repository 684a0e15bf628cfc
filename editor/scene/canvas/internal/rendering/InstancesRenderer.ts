import type { InitialInstance } from '@core/library';
import type { InstanceRenderer } from '@editor/rendering/InstanceRenderer';
import { Rendered3DInstance } from '@editor/rendering/Rendered3DInstance';
import { rgbToHexNumber } from '@foundation/colors';
import { Container } from 'pixi.js';
import { Group } from 'three';
import type { MeasuredInstance } from '../../../geometry/InstanceMeasurer';
import type { SceneEditor } from '../../../model/SceneEditor';
import { createRenderer, readShape, updateRenderer } from '../../InstanceShapes';
import { BasicProfilingCounters } from './BasicProfilingCounters';
import type { DrawingSurface } from './DrawingSurface';

/** In canvas pixels around the view. Renderers go further out than they come, so that panning to and fro makes none. */
const creationMargin = 200;
const removalMargin = 1000;
/** Milliseconds of a frame for making renderers; what is left over waits for the next one. */
const frameBudget = { moving: 5, still: 40 };
/**
 * Adding a display object makes the 2D renderer batch all of them again. While the view moves, that waits one frame for
 * each so many of them.
 */
const batchedPerFrame = 1500;
const destroyedAtOnce = 300;

interface LayerDrawing {
  /** A render group: moving the view changes one matrix, and none of its children. */
  container: Container;
  objects3D: Group | null;
  /** The display objects to take out before the next drawing. */
  leaving: Set<Container>;
}

interface Drawn {
  measured: MeasuredInstance;
  renderer: InstanceRenderer;
  layer: string;
  objectName: string;
  /** The revision of the measures at the last update. */
  revision: number;
}

/** Draws the instances layer by layer. Only those near the view have a renderer, which is updated when they change. */
export class InstancesRenderer {
  counters = new BasicProfilingCounters();
  readonly #layers = new Map<string, LayerDrawing>();
  readonly #drawn = new Map<MeasuredInstance, Drawn>();
  /** Waiting to be destroyed. */
  readonly #discarded: InstanceRenderer[] = [];
  #destroyTimer: ReturnType<typeof setTimeout> | undefined;
  /** Whose renderers may be out of date. */
  #stale: Set<InitialInstance> | 'all' = new Set();
  #listRevision = 0;
  #postponedFrames = 0;

  constructor(
    private readonly editor: SceneEditor,
    private readonly surface: DrawingSurface,
    private readonly options: { showObjectInstancesIn3D: boolean; requestFrame: () => void },
  ) {}

  getRendererOfInstance(instance: InitialInstance): InstanceRenderer {
    const measured = this.editor.measurer.getInstanceAABB(instance);
    const drawn = this.#drawn.get(measured) ?? this.#create(measured);
    if (drawn.revision !== measured.revision) this.#update(drawn);
    return drawn.renderer;
  }

  /** Without a list, any may have changed. */
  onInstancesChanged(instances?: Iterable<InitialInstance>): void {
    if (!instances) this.#stale = 'all';
    else if (this.#stale !== 'all') for (const instance of instances) this.#stale.add(instance);
  }

  /** A file has arrived, which any renderer may have waited for. */
  updateAll(): void {
    for (const drawn of this.#drawn.values()) drawn.revision = -1;
    this.#stale = 'all';
  }

  /** Without a name, for all objects. */
  resetInstanceRenderersFor(objectName?: string): void {
    for (const drawn of this.#drawn.values())
      if (objectName === undefined || drawn.objectName === objectName) this.#discard(drawn);
  }

  /** Returns whether everything in view is drawn; otherwise it needs more frames. */
  render(isViewMoving: boolean, pixelRatio: number): boolean {
    this.counters = new BasicProfilingCounters();
    this.#followInstances();
    this.#postponedFrames++;
    const isPostponed = isViewMoving && this.#postponedFrames * batchedPerFrame < this.#drawn.size;
    const isComplete = !isPostponed && this.#followView(frameBudget[isViewMoving ? 'moving' : 'still']);
    for (const drawing of this.#layers.values()) removeLeaving(drawing);
    this.#draw(pixelRatio);
    this.#destroyDiscardedSoon();
    return isComplete;
  }

  #followInstances(): void {
    const stale = this.#stale;
    this.#stale = new Set();
    const { measurer } = this.editor;
    measurer.getAll();
    const isReordered = this.#listRevision !== measurer.listRevision;
    this.#listRevision = measurer.listRevision;
    const suspects =
      isReordered || stale === 'all'
        ? this.#drawn.values()
        : [...stale]
            .filter((instance) => instance.isAlive)
            .map((instance) => this.#drawn.get(measurer.getInstanceAABB(instance)));
    for (const drawn of suspects) {
      if (!drawn) continue;
      const { measured } = drawn;
      if (!isReordered && drawn.revision === measured.revision) continue;
      const { instance } = measured;
      if (!instance.isAlive || instance.layer !== drawn.layer || instance.objectName !== drawn.objectName)
        this.#discard(drawn);
      else if (drawn.revision !== measured.revision) this.#update(drawn);
      else this.#stack(drawn);
    }
  }

  #followView(budget: number): boolean {
    this.#postponedFrames = 0;
    const { view, measurer } = this.editor;
    const kept = view.getVisibleArea(removalMargin);
    for (const drawn of this.#drawn.values()) if (!kept.intersects(drawn.measured)) this.#discard(drawn);

    const wanted = view.getVisibleArea(creationMargin);
    const missing = measurer.findTouching(wanted).filter((measured) => !this.#drawn.has(measured));
    const deadline = performance.now() + budget;
    for (const measured of missing) {
      this.#update(this.#create(measured));
      if (performance.now() > deadline) return false;
    }
    return true;
  }

  /** In slices between the frames: nothing on the screen waits for it. */
  #destroyDiscardedSoon(): void {
    if (this.#discarded.length === 0) return;
    this.#destroyTimer ??= setTimeout(() => {
      this.#destroyTimer = undefined;
      for (const drawing of this.#layers.values()) removeLeaving(drawing);
      for (const renderer of this.#discarded.splice(-destroyedAtOnce)) destroyRenderer(renderer);
      this.#destroyDiscardedSoon();
    }, 20);
  }

  #create(measured: MeasuredInstance): Drawn {
    const { instance } = measured;
    const { container, objects3D } = this.#getLayerDrawing(instance.layer);
    const renderer = createRenderer(this.editor.target, instance, container, objects3D);
    const drawn = {
      measured,
      renderer,
      layer: instance.layer,
      objectName: instance.objectName,
      revision: -1,
    };
    renderer.onChanged = () => {
      drawn.revision = -1;
      this.onInstancesChanged([instance]);
      this.options.requestFrame();
    };
    this.#drawn.set(measured, drawn);
    return drawn;
  }

  #update(drawn: Drawn): void {
    const { measured } = drawn;
    const start = performance.now();
    updateRenderer(drawn.renderer, drawn.objectName);
    const { defaultDepth, isRenderedIn3D } = measured.shape;
    this.editor.measurer.refine(measured, { ...readShape(drawn.renderer), defaultDepth, isRenderedIn3D });
    drawn.revision = measured.revision;
    this.#stack(drawn);
    this.counters.countUpdate(drawn.objectName, performance.now() - start);
  }

  /** Renderers are made in any order, but equal Z orders must be stacked as the game does it: by the container. */
  #stack({ measured, renderer }: Drawn): void {
    const displayObject = renderer.getCanvasObject();
    if (displayObject) displayObject.zIndex = measured.sortKey + measured.order * 1e-8;
  }

  #discard({ measured, renderer, layer }: Drawn): void {
    const displayObject = renderer.getCanvasObject();
    if (displayObject) this.#getLayerDrawing(layer).leaving.add(displayObject);
    if (renderer instanceof Rendered3DInstance) renderer.getCanvas3DObject()?.removeFromParent();
    this.#drawn.delete(measured);
    this.#discarded.push(renderer);
  }

  #getLayerDrawing(name: string): LayerDrawing {
    const drawing = this.#layers.get(name) ?? {
      container: new Container({ isRenderGroup: true, sortableChildren: true }),
      objects3D: this.options.showObjectInstancesIn3D && this.surface.canDraw3D ? new Group() : null,
      leaving: new Set(),
    };
    this.#layers.set(name, drawing);
    return drawing;
  }

  #draw(pixelRatio: number): void {
    const { view, target } = this.editor;
    const { layout } = target;
    const background =
      layout &&
      rgbToHexNumber(
        layout.getBackgroundColorRed(),
        layout.getBackgroundColorGreen(),
        layout.getBackgroundColorBlue(),
      );
    this.surface.beginFrame(view, pixelRatio, background);

    for (const layer of target.layersContainer.layers) {
      const drawing = this.#layers.get(layer.getName());
      if (!drawing || !layer.getVisibility()) continue;
      const { container, objects3D } = drawing;
      container.position.copyFrom(view.toCanvasCoordinates({ x: 0, y: 0 }));
      container.scale.set(view.getZoomFactor());
      const start = performance.now();
      if (objects3D?.children.length) {
        this.surface.drawIn3D(container, objects3D, view, layer.getCamera3DFieldOfView());
        this.counters.totalCanvas3DRenderingTime += performance.now() - start;
      } else {
        this.surface.drawFlat(container);
        this.counters.totalCanvasRenderingTime += performance.now() - start;
      }
    }
    this.surface.endFrame();
  }

  delete(): void {
    clearTimeout(this.#destroyTimer);
    for (const { container, objects3D } of this.#layers.values()) {
      container.removeChildren();
      objects3D?.clear();
    }
    for (const { renderer } of this.#drawn.values()) destroyRenderer(renderer);
    for (const renderer of this.#discarded) destroyRenderer(renderer);
    for (const { container } of this.#layers.values()) container.destroy();
  }
}

/** All at once, from the end: removing children one by one would search the whole list for each. */
function removeLeaving({ container, leaving }: LayerDrawing): void {
  if (leaving.size === 0) return;
  const { children } = container;
  let keptCount = 0;
  children.forEach((child, index) => {
    if (leaving.has(child)) return;
    children[index] = children[keptCount]!;
    children[keptCount++] = child;
  });
  if (keptCount < children.length) container.removeChildren(keptCount);
  leaving.clear();
}

function destroyRenderer(renderer: InstanceRenderer): void {
  renderer.onRemovedFromScene();
  if (!renderer._wasDestroyed)
    console.error(
      'Rendered instance was not marked as destroyed by onRemovedFromScene - verify the implementation.',
      renderer,
    );
}
