/** The compact view of a project that agents read in place of its file. Events and instances are only counted. */
import type { Layout, Project } from '@core/library';
import { getSimplifiedExtensions, getSimplifiedTests } from './extensionSummary';
import {
  getInstancesDescription,
  getSimplifiedLayers,
  getSimplifiedObjectGroups,
  getSimplifiedObjectsJson,
  getSimplifiedVariables,
} from './simplifiedForms';
import { whenSet } from './whenSet';

/**
 * The groups come from the scene alone, but the list that resolves them is made from the project
 * and the scene together. The instances are given as a text with counts by layer, not one by one.
 */
const getSimplifiedScene = (project: Project, scene: Layout) => ({
  sceneName: scene.name,
  objects: getSimplifiedObjectsJson(scene.objects),
  objectGroups: getSimplifiedObjectGroups(
    scene.objects.groups,
    vn.ObjectsContainersList.makeNewObjectsContainersListForProjectAndLayout(project, scene),
  ),
  sceneVariables: getSimplifiedVariables(scene.variables),
  layers: getSimplifiedLayers(scene.layers),
  instancesOnSceneDescription: getInstancesDescription(scene.getInitialInstances(), scene.layers, 'scene'),
});

/**
 * `scopeToScene` narrows the scenes, the external layouts and the external events. Properties,
 * resources, global objects, groups and variables, extensions and tests are not narrowed, as a
 * scene may depend on them. External events without an associated scene are kept in any scope. A
 * name that matches no scene gives an empty `scenes` list, not an error.
 */
export function getSimplifiedProject(project: Project, { scopeToScene }: { scopeToScene?: string } = {}) {
  // Only `undefined` means all scenes. An empty string is a scope like any other and is compared
  // exactly, including case, so callers must leave the option out to get the whole project.
  const isInScope = (sceneName: string) => scopeToScene === undefined || sceneName === scopeToScene;
  return {
    properties: {
      name: project.getName(),
      gameResolutionWidth: project.getGameResolutionWidth(),
      gameResolutionHeight: project.getGameResolutionHeight(),
      orientation: project.getOrientation(),
      scaleMode: project.getScaleMode(),
      firstLayout: project.getFirstLayout(),
    },
    resources: project.resources.resources.map((resource) => ({
      name: resource.getName(),
      type: resource.getKind(),
      file: resource.getFile(),
      ...whenSet({ metadata: resource.getMetadata() }),
    })),
    globalObjects: getSimplifiedObjectsJson(project.objects),
    globalObjectGroups: getSimplifiedObjectGroups(
      project.objects.groups,
      vn.ProjectScopedContainers.makeNewProjectScopedContainersForProject(project).objects,
    ),
    scenes: project.layouts
      .filter(({ name }) => isInScope(name))
      .map((scene) => getSimplifiedScene(project, scene)),
    externalLayouts: project.externalLayouts
      .filter((external) => isInScope(external.getAssociatedLayout()))
      .map((external) => ({
        externalLayoutName: external.name,
        associatedSceneName: external.getAssociatedLayout(),
        instancesCount: external.getInitialInstances().getInstancesCount(),
      })),
    externalEvents: project.externalEvents
      .filter(({ associatedLayout }) => !associatedLayout || isInScope(associatedLayout))
      .map(({ name, associatedLayout, events }) => ({
        externalEventsName: name,
        associatedSceneName: associatedLayout,
        eventsCount: events.getEventsCount(),
      })),
    globalVariables: getSimplifiedVariables(project.variables),
    extensions: getSimplifiedExtensions(project),
    ...whenSet({ tests: getSimplifiedTests(project.tests) }),
  };
}
