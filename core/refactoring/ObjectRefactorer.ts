import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { Platform } from '../metadata/Platform';
import type { ObjectGroup } from '../model/objects/ObjectGroup';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import { ObjectsContainersList } from '../scopes/ObjectsContainersList';
import {
  fillAnyVariableBetweenObjects,
  fillMissingGroupVariablesToObject,
  mergeVariableContainers,
} from './variables/groupVariables';
import type { VariablesChangeset } from './variables/VariablesChangeset';

/** Keeps related objects consistent: those of a group, and the variants of a custom object. */
export const ObjectRefactorer = {
  mergeVariableContainers,
  fillMissingGroupVariablesToObject,
  fillAnyVariableBetweenObjects,

  /** Copies a behavior that the other objects of its group have to an object. */
  fillMissingGroupBehaviorToObject(
    _platform: Platform,
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
    object: vnObject,
    { objectNames }: ObjectGroup,
    behaviorName: string,
  ): void {
    if (object.hasBehaviorNamed(behaviorName)) return;
    const list = ObjectsContainersList.makeNewObjectsContainersListForContainers(globalObjects, objects);
    const model = objectNames
      .flatMap((name) => list.findObject(name)?.behaviors ?? [])
      .find(({ name, isDefault }) => name === behaviorName && !isDefault);
    if (model?.project) object.addNewBehavior(model.project, model.type, behaviorName).load(model.save());
  },

  /** Changes the variables of a child in the other variants, as they were changed in the default one. */
  applyChangesToVariants(
    { variants }: EventsBasedObject,
    objectName: string,
    changeset: VariablesChangeset,
  ): void {
    for (const { objects, instances } of variants.variants) {
      const object = objects.findObject(objectName);
      if (object) changeset.applyTo(object.variables.variables, 'names and additions');
      for (const instance of instances.instances)
        if (instance.objectName === objectName) changeset.applyTo(instance.variables.variables, 'names');
    }
  },
};
