/*
 * Gives each layer of a scene a renderer that can switch between 2D and 3D, and offers them in
 * drawing order. The casts below rely on the factory method making no other kind.
 */
import type { Object3D } from 'three';
import type { InstanceContainer, Layer } from '../engine';
import { PixiContainerRenderer } from '../pixi';
import { LayerRenderer3D } from './LayerRenderer3D';
import type { Surroundings3D } from './surroundings';
import type { ThreeGameRenderer } from './ThreeGameRenderer';

/** The renderers of a scene whose layers can be shown in 3D. */
export class ThreeContainerRenderer extends PixiContainerRenderer implements Surroundings3D {
  constructor(
    override readonly gameRenderer: ThreeGameRenderer,
    container: InstanceContainer,
    onDestroyed: () => void,
  ) {
    super(gameRenderer, container, onDestroyed);
  }

  protected override makeLayerRenderer(layer: Layer): LayerRenderer3D {
    return new LayerRenderer3D(this.gameRenderer, layer);
  }
  /** From the back to the front. */
  getLayerRenderers(): LayerRenderer3D[] {
    return this.container.getLayers().map((layer) => this.getLayerRenderer(layer) as LayerRenderer3D);
  }
  /**
   * Putting a mesh in this group is enough to turn a layer without a rendering type into a 3D one,
   * since the layer checks whether the group has children.
   */
  getLayerGroup(name: string): Object3D {
    return (this.getLayerRenderer(this.container.getLayer(name)) as LayerRenderer3D).objects;
  }

  override destroy(): void {
    for (const layer of this.layers.values()) (layer as LayerRenderer3D).destroy();
    super.destroy();
  }
}
