/* What callers ask about the objects of two containers: the one known more widely, and the place's own. */
import type { VectorString } from '../binding/collections';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { ObjectsContainersList } from './ObjectsContainersList';

const listOf = (globalObjects: ObjectsContainer, objects: ObjectsContainer) =>
  ObjectsContainersList.makeNewObjectsContainersListForContainers(globalObjects, objects);

export const getTypeOfObject = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  name: string,
  searchInGroups: boolean,
): string => listOf(globalObjects, objects).getTypeOfObject(name, searchInGroups);

export const getBehaviorsOfObject = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  name: string,
  searchInGroups: boolean,
): VectorString => listOf(globalObjects, objects).getBehaviorsOfObject(name, searchInGroups);

export const getTypeOfBehavior = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  behaviorName: string,
  searchInGroups: boolean,
): string => listOf(globalObjects, objects).getTypeOfBehavior(behaviorName, searchInGroups);
