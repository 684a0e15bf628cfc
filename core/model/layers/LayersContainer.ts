/*
 * Manages the ordered layers of a scene and finds them by name or position. The base layer is
 * recognized by its empty name, not by its position: creation and loading provide it, and removal
 * by name leaves it alone.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { LayerData } from '../../tables/savedFormat';
import { Layer } from './Layer';

/** Layers from bottom to top. There is always the base layer, whose name is empty. */
export class LayersContainer extends SerializableList {
  static override readonly trackedName = 'LayersContainer';

  readonly layers: Layer[] = [new Layer()];

  getLayersCount(): number {
    return this.layers.length;
  }
  getLayerAt(index: number): Layer {
    return itemAt(this.layers, index, 'layer');
  }
  getLayer(name: string): Layer {
    return itemNamed(this.layers, name, 'layer');
  }
  hasLayerNamed(name: string): boolean {
    return positionOf(this.layers, name) >= 0;
  }
  getLayerPosition(name: string): number {
    return positionOf(this.layers, name);
  }
  insertNewLayer(name: string, position: number): void {
    const layer = new Layer();
    layer.name = name;
    insertAt(this.layers, layer, position);
  }
  moveLayer(from: number, to: number): void {
    moveItem(this.layers, from, to);
  }
  removeLayer(name: string): void {
    // Ignores a request to remove the base layer, without an error.
    if (name !== '') removeNamed(this.layers, name);
  }

  save(): LayerData[] {
    return this.layers.map((layer) => layer.save());
  }
  load(data: Json): void {
    // Reads the whole list first, so the current layers stay if reading throws.
    const layers = readItems(data, (item) => loaded(new Layer(), item));
    // Adds a missing base layer at the bottom: data with only "UI" gives "" and "UI", and an empty
    // list gives just the base layer.
    if (positionOf(layers, '') < 0) layers.unshift(new Layer());
    replaceAllNamed(this.layers, layers);
  }

  protected override destroyChildren(): void {
    // Here the base layer goes as well.
    replaceAll(this.layers, []);
  }
}
