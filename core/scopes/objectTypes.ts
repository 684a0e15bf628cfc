/* Queries on the objects of two containers: the outer one and the inner one. */
import type { VectorString } from '../binding/collections';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { ObjectsContainersList } from './ObjectsContainersList';

/**
 * Each query makes a new list over the two containers, so nothing is remembered between calls and
 * a change to either one shows in the next answer.
 */
const listOf = (globalObjects: ObjectsContainer, objects: ObjectsContainer) =>
  ObjectsContainersList.makeNewObjectsContainersListForContainers(globalObjects, objects);

export const getTypeOfObject = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  name: string,
  searchInGroups: boolean,
): string => listOf(globalObjects, objects).getTypeOfObject(name, searchInGroups);

/**
 * When searchInGroups is true, the name of a group gives the behaviors that its objects share;
 * when it is false, a group gives an empty list.
 */
export const getBehaviorsOfObject = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  name: string,
  searchInGroups: boolean,
): VectorString => listOf(globalObjects, objects).getBehaviorsOfObject(name, searchInGroups);

/**
 * The behavior is given by its name alone, without the object that has it.
 */
export const getTypeOfBehavior = (
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  behaviorName: string,
  searchInGroups: boolean,
): string => listOf(globalObjects, objects).getTypeOfBehavior(behaviorName, searchInGroups);
