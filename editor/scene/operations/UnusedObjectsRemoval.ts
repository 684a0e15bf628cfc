import type {
  InitialInstancesContainer,
  ObjectFolderOrObject,
  ObjectGroup,
  SerializerElement,
  vnObject,
} from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { type FormerItem, serialize } from '@editor/project/edits/formerItems';
import type { StepCompanion } from '@editor/project/edits/History';
import {
  followObjectList,
  getValidatedObjectOrGroupName,
  removeObjects,
} from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import type { SceneTarget } from '../model/SceneTarget';

interface RemovedObject {
  name: string;
  content: SerializerElement;
  folder: ObjectFolderOrObject;
  position: number;
  groups: ObjectGroup[];
  /** Whether a group had its name already, as older projects may have it. */
  isGroupName: boolean;
}

/** Removes those of the named objects that have no instance left, as a part of the undo step that removed the instances. */
export class UnusedObjectsRemoval implements StepCompanion {
  #removed: RemovedObject[] = [];

  constructor(
    private readonly target: SceneTarget,
    private names: readonly string[],
  ) {}

  get returningObjects(): readonly string[] {
    return this.#removed.map(({ name }) => name);
  }

  getFormerItems(): FormerItem[] {
    const { project, objectsContainer } = this.target;
    if (!objectsContainer.isAlive) return [];
    const { objects: list } = objectsContainer;
    return this.#removed.map((holder) => ({ project, list, type: vn.vnObject, holder }));
  }

  redo(): void {
    const { target } = this;
    const { objectsContainer } = target;
    const unused = this.names
      .filter((name) => objectsContainer.hasObjectNamed(name) && !isPlaced(target, name))
      .map((name) => objectsContainer.getObject(name));
    if (unused.length === 0) return;
    // The first ones return first, so that each finds its position.
    this.#removed = unused.map((object) => this.#describe(object)).sort((a, b) => a.position - b.position);
    const remove = () => {
      removeObjects(target, unused);
      followObjectList(target);
    };
    edit({ kind: 'objects', place: target }, remove, { refactors: true });
  }

  undo(): void {
    const { target } = this;
    const removed = this.#removed;
    this.#removed = [];
    if (removed.length === 0) return;
    const restored = edit({ kind: 'objects', place: target }, () => {
      const objects = removed.filter((object) => this.#restore(object));
      followObjectList(target);
      return objects;
    });
    for (const object of restored)
      if (!object.isGroupName && isGroupName(target, object.name)) this.#giveFreeName(object.name);
  }

  /** Meanwhile, a group has got the name of the object. Events mean that now, but the instances are still the object's. */
  #giveFreeName(oldName: string): void {
    const { target } = this;
    const { objectsContainer } = target;
    const { accessor, dispose } = makeDisposableAccessor(target);
    const newName = getValidatedObjectOrGroupName(accessor, oldName);
    dispose();
    const rename = () => {
      const object = objectsContainer.getObject(oldName);
      for (const group of objectsContainer.getObjectGroups().groups)
        if (group.find(oldName)) {
          group.removeObject(oldName);
          group.addObject(newName);
        }
      object.setName(newName);
      for (const { instances } of getPlacedInstances(target))
        for (const instance of instances)
          if (instance.objectName === oldName) instance.setObjectName(newName);
      followObjectList(target);
    };
    const renamedObject = { oldName, newName, global: false };
    edit({ kind: 'objects', place: target }, rename, { refactors: true, renamedObject });
    this.names = this.names.map((name) => (name === oldName ? newName : name));
  }

  #describe(object: vnObject): RemovedObject {
    const { objectsContainer } = this.target;
    const name = object.getName();
    const node = objectsContainer.getRootFolder().getObjectNamed(name);
    const folder = node.getParent();
    return {
      name,
      content: serialize(object),
      folder,
      position: folder.getChildPosition(node),
      groups: objectsContainer.getObjectGroups().groups.filter((group) => group.find(name)),
      isGroupName: isGroupName(this.target, name),
    };
  }

  #restore({ name, content, folder, position, groups }: RemovedObject): boolean {
    const { project, objectsContainer } = this.target;
    // Meanwhile, the user may have made another one.
    if (objectsContainer.hasObjectNamed(name)) return false;
    const parent = folder.isAlive ? folder : objectsContainer.getRootFolder();
    const type = content.getStringAttribute('type');
    const object = objectsContainer.insertNewObjectInFolder(project, type, name, parent, position);
    object.unserializeFrom(project, content);
    for (const group of groups) if (group.isAlive) group.addObject(name);
    return true;
  }
}

const isGroupName = ({ objectsContainer, globalObjectsContainer }: SceneTarget, name: string): boolean =>
  [objectsContainer, globalObjectsContainer].some((container) => container?.getObjectGroups().has(name));

const isPlaced = (target: SceneTarget, objectName: string): boolean =>
  getPlacedInstances(target).some((instances) => instances.hasInstancesOfObject(objectName));

/** A scene shares its objects with its external layouts, a custom object with its variants. */
function getPlacedInstances({
  project,
  layout,
  eventsBasedObject,
}: SceneTarget): InitialInstancesContainer[] {
  if (!layout) {
    const variants = eventsBasedObject!.getVariants();
    const named = Array.from({ length: variants.getVariantsCount() }, (_, index) =>
      variants.getVariantAt(index),
    );
    return [eventsBasedObject!.getDefaultVariant(), ...named].map((each) => each.getInitialInstances());
  }
  const layouts = Array.from({ length: project.getExternalLayoutsCount() }, (_, index) =>
    project.getExternalLayoutAt(index),
  ).filter((each) => each.getAssociatedLayout() === layout.getName());
  return [layout, ...layouts].map((each) => each.getInitialInstances());
}
