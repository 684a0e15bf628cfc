export { ObjectsContainersList } from './ObjectsContainersList';
export { getBehaviorsOfObject, getTypeOfBehavior, getTypeOfObject } from './objectTypes';
export { ProjectScopedContainers } from './ProjectScopedContainers';
export { ResourcesContainersList } from './ResourcesContainersList';
export { VariablesContainersList } from './VariablesContainersList';
