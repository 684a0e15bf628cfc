import { Container } from 'pixi.js';
import { destroyView } from '../drawing/destroyView';
import {
  type ContainerRenderer,
  type InstanceContainer,
  type Layer,
  type RuntimeObject,
  reportError,
} from '../engine';
import { LayerRenderer } from './LayerRenderer';
import { makeObjectRenderer } from './objectRenderers';
import type { PixiGameRenderer } from './PixiGameRenderer';
import { takeOffLayers } from './takeOffLayers';

/** The display objects of a scene or of a custom object: a container for each layer, back to front. */
export class PixiContainerRenderer implements ContainerRenderer {
  readonly view = new Container();
  /** Updated in every frame: effects, and layers in custom objects, can change while their object doesn't. */
  readonly updatedInFrames = new Set<{ update(): void }>();
  protected readonly layers = new Map<Layer, LayerRenderer>();

  constructor(
    readonly gameRenderer: PixiGameRenderer,
    protected readonly container: InstanceContainer,
    private readonly onDestroyed = () => {},
  ) {}

  addObject(object: RuntimeObject): void {
    object.renderer = makeObjectRenderer(object, this);
    if (!object.renderer && object.getRendererType())
      reportError(`Nothing shows the objects of the type ${object.type}.`);
  }
  removeObjects(objects: readonly RuntimeObject[]): void {
    takeOffLayers(objects);
    for (const object of objects) {
      object.renderer?.destroy();
      object.renderer = null;
    }
  }

  getLayerContainer(name: string): Container {
    return this.getLayerRenderer(this.container.getLayer(name)).container;
  }
  protected getLayerRenderer(layer: Layer): LayerRenderer {
    const known = this.layers.get(layer);
    if (known) return known;
    const renderer = this.makeLayerRenderer(layer);
    this.layers.set(layer, renderer);
    return renderer;
  }

  protected makeLayerRenderer(layer: Layer): LayerRenderer {
    return new LayerRenderer(this.gameRenderer, layer);
  }

  updateLayers(): void {
    for (const updated of this.updatedInFrames) updated.update();
    const layers = this.container.getLayers();
    layers.forEach((layer, index) => {
      const renderer = this.getLayerRenderer(layer);
      renderer.update();
      // Layers are rarely reordered.
      if (this.view.children[index] !== renderer.view) this.view.addChildAt(renderer.view, index);
    });
    while (this.view.children.length > layers.length) this.view.removeChildAt(layers.length);
  }
  updateCameras(): void {
    for (const layer of this.container.getLayers()) this.getLayerRenderer(layer).updateCamera();
  }
  destroy(): void {
    destroyView(this.view);
    this.onDestroyed();
  }
}
