import { type Json, readItems } from '../../serialization/json';
import { SerializableList } from '../../serialization/SerializableObject';
import { removeAt, removeWhere, replaceAll } from '../namedList';
import type { Project } from '../project/Project';
import { InitialInstance } from './InitialInstance';
import type { InstanceVisitor } from './InitialInstanceJSFunctor';

/** What is placed in a scene, an external layout or a custom object. */
export class InitialInstancesContainer extends SerializableList {
  static override readonly trackedName = 'InitialInstancesContainer';

  /** In the order in which the game creates them. Only changed through the methods below. */
  readonly instances: InitialInstance[] = [];
  /** The same from bottom to top, as long as nothing is added or removed. */
  private zOrdered?: readonly InitialInstance[];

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
  /** Stores a copy, with the same identifier, and gives it back. */
  insertInitialInstance(instance: InitialInstance): InitialInstance {
    return this.append(instance.clone());
  }
  removeInstance(instance: InitialInstance): void {
    removeAt(this.instances, this.instances.indexOf(instance));
    this.zOrdered = undefined;
  }
  removeInstances(isUnwanted: (instance: InitialInstance) => boolean): void {
    removeWhere(this.instances, isUnwanted);
    this.zOrdered = undefined;
  }
  private append(instance: InitialInstance): InitialInstance {
    instance.order = (this.instances.at(-1)?.order ?? 0) + 1;
    this.instances.push(instance);
    this.zOrdered = undefined;
    return instance;
  }

  iterateOverInstances(visitor: InstanceVisitor): void {
    visitor.visitAll([...this.instances]);
  }
  /** Those of a layer, from bottom to top. The editor's canvas asks for each layer in each frame. */
  iterateOverInstancesWithZOrdering(visitor: InstanceVisitor, layer: string): void {
    visitor.visitAll(this.fromBottomToTop().filter((instance) => instance.layer === layer));
  }
  private fromBottomToTop(): readonly InitialInstance[] {
    const { zOrdered } = this;
    const isStillOrdered = zOrdered?.every((instance, index) => {
      const below = zOrdered[index - 1];
      return !below || compareHeight(below, instance) < 0;
    });
    if (!zOrdered || !isStillOrdered) this.zOrdered = [...this.instances].sort(compareHeight);
    return this.zOrdered ?? [];
  }

  save(): Json[] {
    return this.instances.map((instance) => instance.save());
  }
  load(data: Json, project?: Project): void {
    const instances = readItems(data, (item) => {
      const instance = new InitialInstance('');
      instance.load(item, project);
      return instance;
    });
    instances.forEach((instance, index) => {
      instance.order = index;
    });
    replaceAll(this.instances, instances);
    this.zOrdered = undefined;
  }

  protected override destroyChildren(): void {
    replaceAll(this.instances, []);
    this.zOrdered = undefined;
  }
}

/** Of two with the same Z order, the game creates the first one below the other. */
const compareHeight = (one: InitialInstance, other: InitialInstance) =>
  one.zOrder - other.zOrder || one.order - other.order;
