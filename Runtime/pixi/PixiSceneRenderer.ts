import { Container } from 'pixi.js';
import {
  type ContainerRenderer,
  type Layer,
  type RuntimeObject,
  type RuntimeScene,
  reportError,
} from '../engine';
import { LayerRenderer } from './LayerRenderer';
import { makeObjectRenderer } from './objectRenderers';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** The pictures of a scene: a container for each layer, the back one first. */
export class PixiSceneRenderer implements ContainerRenderer {
  readonly container = new Container();
  private readonly layers = new Map<Layer, LayerRenderer>();

  constructor(
    readonly gameRenderer: PixiGameRenderer,
    private readonly scene: RuntimeScene,
    private readonly onDestroyed: () => void,
  ) {}

  addObject(object: RuntimeObject): void {
    object.renderer = makeObjectRenderer(object, this);
    if (!object.renderer && object.getRendererType())
      reportError(`Nothing shows the objects of the type ${object.type}.`);
  }
  getLayerContainer(name: string): Container {
    return this.getLayerRenderer(this.scene.getLayer(name)).container;
  }
  private getLayerRenderer(layer: Layer): LayerRenderer {
    const known = this.layers.get(layer);
    if (known) return known;
    const renderer = new LayerRenderer(this.gameRenderer, layer);
    this.layers.set(layer, renderer);
    return renderer;
  }

  updateLayers(): void {
    const layers = this.scene.getLayers();
    layers.forEach((layer, index) => {
      const renderer = this.getLayerRenderer(layer);
      renderer.update();
      // Layers rarely change places.
      if (this.container.children[index] !== renderer.view) this.container.addChildAt(renderer.view, index);
    });
    while (this.container.children.length > layers.length) this.container.removeChildAt(layers.length);
  }
  destroy(): void {
    this.container.destroy({ children: true });
    this.onDestroyed();
  }
}
