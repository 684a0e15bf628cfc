import type { InstanceData, LayerData, ObjectData } from '@core/tables/savedFormat';
import type { RuntimeGame } from '../game/RuntimeGame';
import { NamedItems } from '../NamedItems';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { objectClasses } from '../registry';
import { guard, reportError, reportFailure } from '../reportError';
import { keepIn } from '../tools/lists';
import { ChangedObjects } from './ChangedObjects';
import { Layer } from './Layer';
import type { RuntimeScene } from './RuntimeScene';

export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Creates the renderers of a container's objects. */
export interface ContainerRenderer {
  /** Creates the renderer of a new object. */
  addObject(object: RuntimeObject): void;
  /** Frees the renderers of deleted objects. */
  removeObjects(objects: readonly RuntimeObject[]): void;
  /** Called in every frame for a scene, which passes it on to its custom objects. */
  updateLayers(): void;
  /** Called in the frames of a scene that aren't drawn: events ask what the cameras see. */
  updateCameras(): void;
  destroy(): void;
}

/** The interface through which events create and count instances. */
export type ObjectsContext = Pick<
  InstanceContainer,
  'createObject' | 'getLivingObjects' | 'createObjectsFromExternalLayout'
>;

/** Where instances live: a scene, or the inside of a custom object. */
export abstract class InstanceContainer {
  /** The instances of each object. Deleted ones are only removed on the next access. */
  _instances = new NamedItems<RuntimeObject[]>();
  /** The deleted ones that are still in these lists, by the names of their objects. */
  private readonly deletedSince = new Map<string, RuntimeObject[]>();
  _objects = new NamedItems<ObjectData>();
  _layers = new NamedItems<Layer>();
  /** The same from the back to the front. */
  protected layersInOrder: Layer[] = [];
  private latestLayer: Layer | null = null;
  /** In creation order. Includes those deleted in this frame. */
  protected allInstances: RuntimeObject[] = [];
  private readonly changedObjects = new ChangedObjects();
  private deletedObjects: RuntimeObject[] = [];
  renderer: ContainerRenderer | null = null;

  abstract getScene(): RuntimeScene;
  abstract getGame(): RuntimeGame;
  /** The elapsed time of this frame, in milliseconds. */
  abstract getElapsedTime(): number;
  /** The instances that it starts with. */
  abstract getPlacedInstances(): readonly InstanceData[];
  /** The anchor area of objects on a layer, current or initial. */
  abstract getAnchorArea(layer: string, isOriginal: boolean): Area;

  // --- Objects

  protected declareObjects(objects: readonly ObjectData[]): void {
    for (const object of objects) this._objects.set(object.name, object);
  }
  /** Registers an object, or updates its data for future instances. */
  registerObject(object: ObjectData): void {
    this._objects.set(object.name, object);
  }
  unregisterObject(name: string): void {
    this._objects.delete(name);
  }
  /** Hot reload: objects, by their former names, have got others, and keep their instances. They may have swapped them. */
  renameObjects(objects: ReadonlyMap<string, ObjectData>): void {
    const renamed = Array.from(objects, ([oldName, object]) => ({
      object,
      instances: this.getLivingObjects(oldName),
    }));
    for (const oldName of objects.keys()) {
      this._instances.delete(oldName);
      this.unregisterObject(oldName);
    }
    for (const { object, instances } of renamed) {
      for (const instance of instances) instance.name = object.name;
      this._instances.set(object.name, instances);
      this.registerObject(object);
    }
  }

  /** The living instances of an object, in the order of their creation. The array changes with them: copy it to keep it. */
  getLivingObjects(name: string): RuntimeObject[] {
    const instances = this._instances.get(name) ?? this._instances.set(name, []);
    if (this.deletedSince.size > 0) this.takeOutDeleted(name, instances);
    return instances;
  }

  private takeOutDeleted(name: string, instances: RuntimeObject[]): void {
    const [first, second] = this.deletedSince.get(name) ?? [];
    this.deletedSince.delete(name);
    // Batched: each single removal would shift all those after it.
    if (second) keepIn(instances, (object) => !object.wasDeleted());
    else if (first) {
      const position = findPosition(instances, first);
      if (instances[position] === first) instances.splice(position, 1);
    }
  }

  /** The same, as a copy. */
  getObjects(name: string): RuntimeObject[] {
    return this.getLivingObjects(name).slice();
  }

  getAllInstances(): RuntimeObject[] {
    return this.allInstances.filter((object) => !object.wasDeleted());
  }
  getInstancesCount(): number {
    return this.allInstances.length - this.deletedObjects.length;
  }
  /**
   * Iterates over the living instances; those created meanwhile wait for the next frame. One that throws, such as in a
   * behavior, doesn't stop the others.
   */
  protected forEachInstance(act: (object: RuntimeObject) => void): void {
    const count = this.allInstances.length;
    for (let i = 0; i < count; i++) {
      const object = this.allInstances[i]!;
      if (object.wasDeleted()) continue;
      try {
        act(object);
      } catch (error) {
        reportFailure(`"${object.name}" failed`, error);
      }
    }
  }

  /**
   * A new instance in front of the others of its layer, at 0;0 unless a position is given. Null when there is no such
   * object.
   */
  createObject(name: string, { x = 0, y = 0, layer = '' } = {}): RuntimeObject | null {
    const object = this.makeObject(name);
    if (!object) return null;
    object.setPosition(x, y);
    object.setLayer(layer);
    object.setZOrder(object.getRuntimeLayer().getZOrderOfNewObjects());
    return this.complete(object);
  }

  /** Creates an object, which the caller positions before calling `complete`. */
  private makeObject(name: string, instance?: InstanceData): RuntimeObject | null {
    const data = this._objects.get(name);
    const objectClass = data && objectClasses.get(data.type);
    if (objectClass) return new objectClass(this, data, instance);
    reportError(
      data
        ? `"${name}" can't be created: nothing plays objects of the type ${data.type}.`
        : `"${name}" can't be created: there is no object of that name.`,
    );
    return null;
  }
  private complete(object: RuntimeObject): RuntimeObject {
    this.getLivingObjects(object.name).push(object);
    this.allInstances.push(object);
    this.show(object);
    guard(`"${object.name}" failed when it was created`, () => object.start());
    return object;
  }

  /** An object that isn't preloaded with its scene appears once its resources have loaded. */
  private show(object: RuntimeObject): void {
    const { resources } = this.getGame();
    const data = this._objects.get(object.name);
    if (data && !resources.isObjectLoaded(data))
      void resources.loadObject(data).then(() => {
        if (object.wasDeleted() || object.renderer) return;
        this.renderer?.addObject(object);
        object.showAgain();
      });
    else this.renderer?.addObject(object);
    object.markChanged();
  }

  /** Creates instances as they were placed in the editor. One that fails doesn't stop the others. */
  createInstances(instances: readonly InstanceData[], shiftX = 0, shiftY = 0, shiftZ = 0): RuntimeObject[] {
    const made: RuntimeObject[] = [];
    for (const instance of instances) {
      const isShifted = shiftX !== 0 || shiftY !== 0 || shiftZ !== 0;
      const placed = isShifted
        ? {
            ...instance,
            x: (instance.x ?? 0) + shiftX,
            y: (instance.y ?? 0) + shiftY,
            z: (instance.z ?? 0) + shiftZ,
          }
        : instance;
      const object = this.makeObject(instance.name, placed);
      if (!object) continue;
      object.getRuntimeLayer().noteZOrder(object.zOrder);
      made.push(this.complete(object));
    }
    return made;
  }

  createObjectsFromExternalLayout(name: string, x: number, y: number, z: number): void {
    const layout = this.getGame().data.externalLayouts?.find((candidate) => candidate.name === name);
    if (layout) this.createInstances(layout.instances ?? [], x, y, z);
    else reportError(`There is no external layout "${name}" to create objects from.`);
  }

  /**
   * Called by the object that is deleted. Events may hold it until the frame ends, so its renderer is destroyed then.
   */
  removeInstance(object: RuntimeObject): void {
    const deleted = this.deletedSince.get(object.name);
    if (deleted) deleted.push(object);
    else this.deletedSince.set(object.name, [object]);
    this.deletedObjects.push(object);
  }
  /** At the end of each frame, also of those that aren't drawn. */
  protected forgetDeletedObjects(): void {
    if (this.deletedObjects.length === 0) return;
    this.allInstances = this.getAllInstances();
    this.changedObjects.forgetDeleted();
    for (const name of this.deletedSince.keys()) this.getLivingObjects(name);
    this.renderer?.removeObjects(this.deletedObjects);
    this.deletedObjects = [];
  }

  /** Nothing in it is used after this. */
  protected deleteInstances(): void {
    for (const object of this.getAllInstances()) object.deleteFromScene();
  }

  // --- Drawing

  /** Sets the renderer, and creates those of the existing objects. */
  setRenderer(renderer: ContainerRenderer): void {
    this.renderer = renderer;
    for (const object of this.getAllInstances()) renderer.addObject(object);
  }
  /** Nothing in it is seen after this. */
  destroyRenderer(): void {
    this.forgetDeletedObjects();
    this.renderer?.destroy();
    this.renderer = null;
  }

  addChangedObject(object: RuntimeObject): void {
    this.changedObjects.add(object);
  }
  /** Hot reload: applies the new code or data to the living objects. */
  followReload(): void {
    this.forEachInstance((object) => object.followReload());
  }
  showAgain(): void {
    // Their images may have arrived.
    for (const { effects } of [...this.layersInOrder, ...this.allInstances]) effects.version++;
    for (const object of this.allInstances) object.showAgain();
  }
  /** Updates the renderers of the objects. */
  protected renderObjects(): void {
    this.forgetDeletedObjects();
    this.changedObjects.render();
  }

  // --- Layers

  /** Given from the back to the front. */
  protected declareLayers(layers: readonly LayerData[], known = new NamedItems<Layer>()): void {
    this.layersInOrder = layers.map((data) => {
      const layer = known.get(data.name);
      layer?.updateFrom(data);
      return layer ?? this.makeLayer(data);
    });
    if (!layers.some(({ name }) => name === '')) this.layersInOrder.unshift(this.makeLayer({ name: '' }));
    for (const layer of this.layersInOrder) this._layers.set(layer.name, layer);
    this.latestLayer = null;
  }
  /** Hot reload: the layer has got a name that no other has, and keeps its instances. */
  renameLayer(oldName: string, name: string): void {
    const layer = this._layers.get(oldName);
    if (!layer) return;
    this._layers.delete(oldName);
    layer.name = name;
    this._layers.set(name, layer);
    for (const object of this.getAllInstances()) if (object.layer === oldName) object.setLayer(name);
  }
  /** Hot reload of the layers. Cameras stay where they are. What was on a layer that is gone goes to the base layer. */
  updateLayers(layers: readonly LayerData[]): void {
    const old = this._layers;
    this._layers = new NamedItems();
    this.declareLayers(layers, old);
    for (const object of this.getAllInstances()) if (!this.hasLayer(object.layer)) object.setLayer('');
  }
  protected makeLayer(data: LayerData): Layer {
    return new Layer(this, data);
  }
  hasLayer(name: string): boolean {
    return this._layers.has(name);
  }
  /** The layer of that name, or the base layer when there is none. */
  getLayer(name: string): Layer {
    // Fast path: each object asks for its layer several times per frame, and most are on the same one.
    if (this.latestLayer?.name !== name) this.latestLayer = this._layers.get(name) ?? this._layers.get('')!;
    return this.latestLayer;
  }
  /** From the back to the front. */
  getLayers(): readonly Layer[] {
    return this.layersInOrder;
  }
}

/** The index of an object in a list sorted by id, which is the creation order. */
function findPosition(objects: readonly RuntimeObject[], { id }: RuntimeObject): number {
  let [start, end] = [0, objects.length];
  while (start < end) {
    const middle = (start + end) >> 1;
    if (objects[middle]!.id < id) start = middle + 1;
    else end = middle;
  }
  return start;
}
