import { BoundObject } from '../binding/BoundObject';
import { VectorString } from '../binding/collections';
import { itemAt } from '../binding/namedList';
import type { Behavior } from '../model/behaviors/Behavior';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { objectNamings, type vnObject } from '../model/objects/vnObject';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';

/** By a group's array of names, which is replaced by every change but an addition. `sources` tell when they are stale. */
const knownMembers = new WeakMap<readonly string[], { sources: unknown[]; members: readonly vnObject[] }>();

/**
 * The objects in scope, from the outermost container to the innermost, which wins. It only references the containers,
 * and is valid as long as they are.
 */
export class ObjectsContainersList extends BoundObject {
  constructor(readonly containers: readonly ObjectsContainer[] = []) {
    super();
  }

  static makeNewObjectsContainersListForProjectAndLayout(
    project: Project,
    layout: Layout,
  ): ObjectsContainersList {
    return new ObjectsContainersList([project.objects, layout.objects]);
  }
  static makeNewObjectsContainersListForContainers(
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): ObjectsContainersList {
    return new ObjectsContainersList(globalObjects === objects ? [objects] : [globalObjects, objects]);
  }

  getObjectsContainersCount(): number {
    return this.containers.length;
  }
  getObjectsContainer(index: number): ObjectsContainer {
    return itemAt(this.containers, index, 'objects container');
  }
  getObjectsContainerSourceType(objectName: string): number {
    return this.findContainer(objectName)?.sourceType ?? ObjectsContainer.Unknown;
  }

  // --- Lookup by name. Inner names shadow outer ones.

  private findContainer(objectName: string): ObjectsContainer | undefined {
    return this.containers.findLast((container) => container.hasObjectNamed(objectName));
  }
  /** The container of the object or group that the name refers to. Objects shadow groups. */
  findDeclaring(objectOrGroupName: string): ObjectsContainer | undefined {
    return (
      this.findContainer(objectOrGroupName) ??
      this.containers.findLast(({ groups }) => groups.has(objectOrGroupName))
    );
  }
  /** Such an object, or a group of them, stands for those of the caller: its variables are unknown. */
  isFunctionParameter(objectOrGroupName: string): boolean {
    return this.findDeclaring(objectOrGroupName)?.sourceType === ObjectsContainer.Function;
  }
  findObject(name: string): vnObject | undefined {
    for (let index = this.containers.length - 1; index >= 0; index--) {
      const object = this.containers[index]?.findObject(name);
      if (object) return object;
    }
    return undefined;
  }
  /** The names in a group, as is; none when there is no such group. */
  findGroup(name: string): readonly string[] | undefined {
    for (let index = this.containers.length - 1; index >= 0; index--) {
      const group = this.containers[index]?.groups.groups.find((candidate) => candidate.name === name);
      if (group) return group.objectNames;
    }
    return undefined;
  }
  /** The object of that name, or those in the group of that name that exist. */
  findObjects(name: string, searchInGroups = true): readonly vnObject[] {
    const object = this.findObject(name);
    if (object) return [object];
    const names = searchInGroups ? this.findGroup(name) : undefined;
    return names ? this.findMembers(names) : [];
  }
  /** Cached: validation asks at each mention of a group, and a group can have thousands of objects. */
  private findMembers(names: readonly string[]): readonly vnObject[] {
    const sources = [
      objectNamings.count,
      names.length,
      ...this.containers.flatMap((container) => [container, container.objects.length]),
    ];
    const known = knownMembers.get(names);
    if (
      known?.sources.length === sources.length &&
      known.sources.every((source, index) => source === sources[index])
    )
      return known.members;
    const members = names.flatMap((member) => this.findObject(member) ?? []);
    knownMembers.set(names, { sources, members });
    return members;
  }
  hasObjectNamed(name: string): boolean {
    return this.findObject(name) !== undefined;
  }
  hasObjectOrGroupNamed(name: string): boolean {
    return this.hasObjectNamed(name) || this.findGroup(name) !== undefined;
  }

  // --- What objects are and have. A group has what all its objects have.

  /** Empty for objects of the base type, for groups of different types, and where there is nothing. */
  getTypeOfObject(objectOrGroupName: string, searchInGroups = true): string {
    const objects = this.findObjects(objectOrGroupName, searchInGroups);
    const type = objects[0]?.type ?? '';
    return objects.every((object) => object.type === type) ? type : '';
  }
  getBehaviorsOfObject(objectOrGroupName: string, searchInGroups: boolean): VectorString {
    return new VectorString(
      this.behaviorsOf(objectOrGroupName, searchInGroups).map((behavior) => behavior.name),
    );
  }
  getBehaviorNamesInObjectOrGroup(
    objectOrGroupName: string,
    behaviorType: string,
    searchInGroups: boolean,
  ): VectorString {
    const behaviors = this.behaviorsOf(objectOrGroupName, searchInGroups);
    return new VectorString(
      behaviors.filter(({ type }) => type === behaviorType).map((behavior) => behavior.name),
    );
  }
  /** Empty when it has none of that name. */
  getTypeOfBehaviorInObjectOrGroup(
    objectOrGroupName: string,
    behaviorName: string,
    searchInGroups: boolean,
  ): string {
    return this.behaviorOf(objectOrGroupName, behaviorName, searchInGroups)?.type ?? '';
  }
  /** Whether the behavior comes with the type of the object. */
  hasDefaultBehavior(objectOrGroupName: string, behaviorName: string, searchInGroups: boolean): boolean {
    return this.behaviorOf(objectOrGroupName, behaviorName, searchInGroups)?.isDefault ?? false;
  }
  private behaviorOf(name: string, behaviorName: string, searchInGroups: boolean): Behavior | undefined {
    const objects = this.findObjects(name, searchInGroups);
    const behavior = objects[0]?.behaviors.find((candidate) => candidate.name === behaviorName);
    return behavior && allHave(objects, behavior) ? behavior : undefined;
  }
  private behaviorsOf(name: string, searchInGroups: boolean): Behavior[] {
    const objects = this.findObjects(name, searchInGroups);
    return objects[0]?.behaviors.filter((behavior) => allHave(objects, behavior)) ?? [];
  }
  /** The type of the behaviors of that name, whatever object has them; empty when there are none. */
  getTypeOfBehavior(behaviorName: string, _searchInGroups: boolean): string {
    for (const { objects } of this.containers)
      for (const { behaviors } of objects) {
        const behavior = behaviors.find((candidate) => candidate.name === behaviorName);
        if (behavior) return behavior.type;
      }
    return '';
  }

  getAnimationNamesOfObject(objectOrGroupName: string): VectorString {
    const [first = [], ...others] = this.findObjects(objectOrGroupName).map(animationNamesOf);
    return new VectorString(first.filter((name) => others.every((names) => names.includes(name))));
  }
  hasObjectOrGroupWithVariableNamed(objectOrGroupName: string, variableName: string): boolean {
    const containers = this.variablesContainersOf(objectOrGroupName);
    return containers.length > 0 && containers.every((container) => container.has(variableName));
  }
  /** The variables of the object, or of each object in the group. */
  variablesContainersOf(objectOrGroupName: string): VariablesContainer[] {
    return this.findObjects(objectOrGroupName).map((object) => object.variables);
  }
}

const allHave = (objects: readonly vnObject[], { name, type }: Behavior): boolean =>
  objects.every(({ behaviors }) => behaviors.some((other) => other.name === name && other.type === type));

const animationNamesOf = ({ configuration }: vnObject): string[] =>
  Array.from({ length: configuration.getAnimationsCount() }, (_, index) =>
    configuration.getAnimationName(index),
  ).filter((name) => name !== '');
