import type { InstanceData, LayerData, ObjectData } from '../data';
import type { RuntimeGame } from '../game/RuntimeGame';
import { NamedItems } from '../NamedItems';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { objectClasses } from '../registry';
import { guard, reportError, reportFailure } from '../reportError';
import { keepIn } from '../tools/lists';
import { Layer } from './Layer';
import type { RuntimeScene } from './RuntimeScene';

export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Makes the pictures of what a container holds. */
export interface ContainerRenderer {
  /** Gives the new object its renderer. */
  addObject(object: RuntimeObject): void;
  /** Frees the renderers of deleted objects. */
  removeObjects(objects: readonly RuntimeObject[]): void;
  updateLayers(): void;
  destroy(): void;
}

/** What events need of where they create and count instances. */
export type ObjectsContext = Pick<
  InstanceContainer,
  'createObject' | 'getLivingObjects' | 'createObjectsFromExternalLayout'
>;

/** Where instances live: a scene, or the inside of a custom object. */
export abstract class InstanceContainer {
  /** The instances of each object. Those deleted since somebody last asked still stand among them. */
  _instances = new NamedItems<RuntimeObject[]>();
  /** These, by the names of their objects. */
  private readonly deletedSince = new Map<string, RuntimeObject[]>();
  _objects = new NamedItems<ObjectData>();
  _layers = new NamedItems<Layer>();
  /** The same from the back to the front. */
  protected layersInOrder: Layer[] = [];
  /** In the order of their creation. Those deleted in this frame still stand among them. */
  protected allInstances: RuntimeObject[] = [];
  private changedObjects: RuntimeObject[] = [];
  private deletedObjects: RuntimeObject[] = [];
  renderer: ContainerRenderer | null = null;

  abstract getScene(): RuntimeScene;
  abstract getGame(): RuntimeGame;
  /** How long this frame lasts, in milliseconds. */
  abstract getElapsedTime(): number;
  /** What objects on a layer are anchored in, as it is now or as it was made. */
  abstract getAnchorArea(layer: string, isOriginal: boolean): Area;

  // --- Objects

  protected declareObjects(objects: readonly ObjectData[]): void {
    for (const object of objects) this._objects.set(object.name, object);
  }
  /** Adds an object, or takes its new data for the instances to come. */
  registerObject(object: ObjectData): void {
    this._objects.set(object.name, object);
  }
  unregisterObject(name: string): void {
    this._objects.delete(name);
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
    // Many go together: one by one, each of them would move all behind it.
    if (second) keepIn(instances, (object) => !object.wasDeleted());
    else if (first) {
      const position = findPosition(instances, first);
      if (instances[position] === first) instances.splice(position, 1);
    }
  }

  /** The same as a list to keep. */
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
   * Each instance that lives when its turn comes; those created meanwhile wait for the next frame. One that fails,
   * such as in the code of a behavior, doesn't keep the others from theirs.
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

  /** A new instance before the others of its layer, at 0;0 unless a place is given. Null when there is no such object. */
  createObject(name: string, { x = 0, y = 0, layer = '' } = {}): RuntimeObject | null {
    const object = this.makeObject(name);
    if (!object) return null;
    object.setPosition(x, y);
    object.setLayer(layer);
    object.setZOrder(object.getRuntimeLayer().getZOrderOfNewObjects());
    return this.complete(object);
  }

  /** Makes an object that its maker still places before `complete` starts its life. */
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

  /** What doesn't come with its scene is seen as soon as its resources are there. */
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

  /** Creates instances as they were placed in the editor. One that fails doesn't keep the others away. */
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

  /** Called by the object that is deleted. Events may hold it until the frame ends, so its picture goes then. */
  removeInstance(object: RuntimeObject): void {
    const deleted = this.deletedSince.get(object.name);
    if (deleted) deleted.push(object);
    else this.deletedSince.set(object.name, [object]);
    this.deletedObjects.push(object);
  }
  protected forgetDeletedObjects(): void {
    if (this.deletedObjects.length === 0) return;
    this.allInstances = this.getAllInstances();
    for (const name of this.deletedSince.keys()) this.getLivingObjects(name);
    this.renderer?.removeObjects(this.deletedObjects);
    this.deletedObjects = [];
  }

  /** Nothing in it is used after this. */
  protected deleteInstances(): void {
    for (const object of this.getAllInstances()) object.deleteFromScene();
  }

  // --- Drawing

  /** Also for what is in it already. */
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
    this.changedObjects.push(object);
  }
  /** The game's code or data was changed in the editor: the living objects go on with it. */
  followReload(): void {
    this.forEachInstance((object) => object.followReload());
  }
  showAgain(): void {
    for (const object of this.allInstances) object.showAgain();
  }
  /** Brings the pictures up to date. */
  protected renderObjects(): void {
    this.forgetDeletedObjects();
    const changed = this.changedObjects;
    this.changedObjects = [];
    for (const object of changed) object.render();
    this.renderer?.updateLayers();
  }

  // --- Layers

  /** Given from the back to the front. */
  protected declareLayers(layers: readonly LayerData[], known: Record<string, Layer> = {}): void {
    this.layersInOrder = layers.map((data) => {
      known[data.name]?.updateFrom(data);
      return known[data.name] ?? this.makeLayer(data);
    });
    if (!layers.some(({ name }) => name === '')) this.layersInOrder.unshift(this.makeLayer({ name: '' }));
    for (const layer of this.layersInOrder) this._layers.set(layer.name, layer);
  }
  /** They were changed in the editor while the game runs. Cameras stay where they are. */
  updateLayers(layers: readonly LayerData[]): void {
    const old = this._layers.items;
    this._layers.clear();
    this.declareLayers(layers, old);
  }
  protected makeLayer(data: LayerData): Layer {
    return new Layer(this, data);
  }
  hasLayer(name: string): boolean {
    return this._layers.has(name);
  }
  /** The layer of that name, or the base layer when there is none. */
  getLayer(name: string): Layer {
    return this._layers.get(name) ?? this._layers.get('')!;
  }
  /** From the back to the front. */
  getLayers(): readonly Layer[] {
    return this.layersInOrder;
  }
}

/** Where an object stands among others in the order of their creation, which is that of their ids. */
function findPosition(objects: readonly RuntimeObject[], { id }: RuntimeObject): number {
  let [start, end] = [0, objects.length];
  while (start < end) {
    const middle = (start + end) >> 1;
    if (objects[middle]!.id < id) start = middle + 1;
    else end = middle;
  }
  return start;
}
