import type { ProjectScopedContainers, VariablesContainer } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { getRootVariableName } from '@editor/project/variables';

/** The containers in which a parameter of a variable type finds its variable, the nearest last. */
export function getVariablesContainersFor(
  parameterType: string,
  containers: ProjectScopedContainers,
  objectName: string | null = null,
): VariablesContainer[] {
  if (parameterType === 'objectvar')
    return containers.getObjectsContainersList().variablesContainersOf(objectName ?? '');
  const { Global, ExtensionGlobal, Scene, ExtensionScene, Parameters, Properties } = vn.VariablesContainer;
  const list = containers.getVariablesContainersList();
  return mapFor(0, list.getVariablesContainersCount(), (index) => list.getVariablesContainer(index)).filter(
    (container) => {
      const source = container.getSourceType();
      if (parameterType === 'globalvar') return source === Global || source === ExtensionGlobal;
      if (parameterType === 'scenevar') return source === Scene || source === ExtensionScene;
      if (source === Parameters) return parameterType === 'variableOrPropertyOrParameter';
      return source !== Properties || parameterType !== 'variable';
    },
  );
}

/** The properties that events of a behavior or custom object use like variables. */
export const getPropertyNames = (containers: ProjectScopedContainers): string[] =>
  getVariablesContainersFor('variableOrProperty', containers)
    .filter((container) => container.getSourceType() === vn.VariablesContainer.Properties)
    .flatMap((container) => mapFor(0, container.count(), (index) => container.getNameAt(index)));

/** Returns the container that declares the root of a path such as `Score.best`. */
export const findVariablesContainer = (
  containers: readonly VariablesContainer[],
  path: string,
): VariablesContainer | undefined =>
  containers.findLast((container) => container.has(getRootVariableName(path)));

/** Returns a source type of `vn.VariablesContainer`: Unknown when nothing declares the variable. */
export const getVariableSourceFromIdentifier = (
  path: string,
  containers: ProjectScopedContainers,
  parameterType = 'variable',
): number =>
  findVariablesContainer(getVariablesContainersFor(parameterType, containers), path)?.getSourceType() ??
  vn.VariablesContainer.Unknown;
