import { adoptAll, removeAt, removeWhere, replaceAll } from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { InstanceData } from '../../tables/savedFormat';
import { InitialInstance } from './InitialInstance';
import type { InstanceVisitor } from './InitialInstanceJSFunctor';

/** What is placed in a scene, an external layout or a custom object. */
export class InitialInstancesContainer extends SerializableList {
  static override readonly trackedName = 'InitialInstancesContainer';

  /** In the order in which the game creates them. Only changed through the methods below. */
  readonly instances: InitialInstance[] = [];
  /** A cache of the instances from bottom to top, for each layer requested since the last change. */
  private readonly byLayer = new Map<string, readonly InitialInstance[]>();
  private stackingChangesSeen = 0;
  private static listChanges = 0;
  /** Changes with each insertion, removal and move: comparing 100,000 instances takes too long. Never the same twice. */
  listRevision = ++InitialInstancesContainer.listChanges;
  private numberedRevision = 0;

  getInstancesCount(): number {
    return this.instances.length;
  }
  getLayerInstancesCount(layer: string): number {
    return this.instances.filter((instance) => instance.layer === layer).length;
  }
  hasInstancesOfObject(objectName: string): boolean {
    return this.instances.some((instance) => instance.objectName === objectName);
  }
  isInstancesCountOfObjectGreaterThan(objectName: string, count: number): boolean {
    return this.instances.filter((instance) => instance.objectName === objectName).length > count;
  }

  insertNewInitialInstance(): InitialInstance {
    return this.append(new InitialInstance());
  }
  /** Stores a copy, with the same identifier, and returns it. */
  insertInitialInstance(instance: InitialInstance): InitialInstance {
    return this.append(instance.clone());
  }
  removeInstance(instance: InitialInstance): void {
    removeAt(this.instances, this.instances.indexOf(instance));
    this.onListChanged();
  }
  removeInstances(isUnwanted: (instance: InitialInstance) => boolean): void {
    removeWhere(this.instances, isUnwanted);
    this.onListChanged();
  }
  /** Holds exactly these from now on, without copying or destroying any. For undo. */
  adopt(instances: readonly InitialInstance[]): void {
    adoptAll(this.instances, instances);
    this.onListChanged();
  }
  private append(instance: InitialInstance): InitialInstance {
    this.instances.push(instance);
    this.onListChanged();
    return instance;
  }
  private onListChanged(): void {
    this.byLayer.clear();
    this.listRevision = ++InitialInstancesContainer.listChanges;
  }

  /** The position of an instance, or -1 if it isn't here. The list is only walked when it has changed. */
  getPosition(instance: InitialInstance): number {
    const isInPlace = () => this.instances[instance.placeInList] === instance;
    if (!isInPlace() && this.numberedRevision !== this.listRevision) this.number();
    return isInPlace() ? instance.placeInList : -1;
  }
  private number(): void {
    let position = 0;
    for (const instance of this.instances) instance.placeInList = position++;
    this.numberedRevision = this.listRevision;
  }

  iterateOverInstances(visitor: InstanceVisitor): void {
    visitor.visitAll([...this.instances]);
  }
  /** Visits the instances of a layer, from bottom to top. The editor's canvas asks for each layer in each frame. */
  iterateOverInstancesWithZOrdering(visitor: InstanceVisitor, layer: string): void {
    visitor.visitAll(this.fromBottomToTop(layer));
  }
  fromBottomToTop(layer: string): readonly InitialInstance[] {
    if (this.stackingChangesSeen !== InitialInstance.stackingChanges) this.byLayer.clear();
    this.stackingChangesSeen = InitialInstance.stackingChanges;
    const known = this.byLayer.get(layer);
    if (known) return known;
    // When two have the same Z order, the game creates the first one below the other.
    const instances = this.instances
      .filter((instance) => instance.layer === layer)
      .sort((one, other) => one.zOrder - other.zOrder);
    this.byLayer.set(layer, instances);
    return instances;
  }

  save(): InstanceData[] {
    return this.instances.map((instance) => instance.save());
  }
  load(data: Json, project?: Project): void {
    const instances = readItems(data, (item) => loaded(new InitialInstance(''), item, project));
    replaceAll(this.instances, instances);
    this.onListChanged();
    this.number();
  }

  protected override destroyChildren(): void {
    replaceAll(this.instances, []);
    this.onListChanged();
  }
}
