import { BoundObject } from '../binding/BoundObject';
import { VectorString } from '../binding/collections';
import type { Behavior } from '../model/behaviors/Behavior';
import type { Layout } from '../model/layouts/Layout';
import { itemAt } from '../model/namedList';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../model/project/Project';
import type { VariablesContainer } from '../model/variables/VariablesContainer';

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
  findObjects(name: string, searchInGroups = true): vnObject[] {
    const object = this.findObject(name);
    if (object) return [object];
    const names = searchInGroups ? (this.findGroup(name) ?? []) : [];
    return names.flatMap((member) => this.findObject(member) ?? []);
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
    return common(this.findObjects(objectOrGroupName, searchInGroups).map((object) => object.type));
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
    return this.behaviorsOf(name, searchInGroups).find((behavior) => behavior.name === behaviorName);
  }
  private behaviorsOf(name: string, searchInGroups: boolean): Behavior[] {
    const [first, ...others] = this.findObjects(name, searchInGroups);
    return (first?.behaviors ?? []).filter((behavior) =>
      others.every(({ behaviors }) =>
        behaviors.some((other) => other.name === behavior.name && other.type === behavior.type),
      ),
    );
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

const common = (values: readonly string[]): string =>
  values.every((value) => value === values[0]) ? (values[0] ?? '') : '';

const animationNamesOf = ({ configuration }: vnObject): string[] =>
  Array.from({ length: configuration.getAnimationsCount() }, (_, index) =>
    configuration.getAnimationName(index),
  ).filter((name) => name !== '');
