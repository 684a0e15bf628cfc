import { walkSceneAndLinks } from '../analysis/events/walkSceneAndLinks';
import { variantsOf } from '../analysis/objectsOf';
import { ResourceExposer } from '../analysis/resources/ResourceExposer';
import { ResourcesInUseHelper } from '../analysis/resources/ResourcesInUseHelper';
import { renameResourcesInLayers, renameResourcesInObject } from '../analysis/resources/renameResources';
import { JsCodeEvent } from '../events/kinds/JsCodeEvent';
import { walkProject } from '../events/walkEvents';
import type { Layout } from '../model/layouts/Layout';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Project } from '../model/project/Project';
import { familyOf, resourceKindOf } from '../tables/valueTypes';

/** The names of the resources that a game needs. */
export interface UsedResources {
  /** Before any scene starts. */
  readonly everywhere: ReadonlySet<string>;
  readonly inScenes: ReadonlyMap<Layout, ReadonlySet<string>>;
}

export function findUsedResources(project: Project): UsedResources {
  const inScenes = new Map(project.layouts.map((layout) => [layout, findInScene(project, layout)]));
  const everywhere = new ResourcesInUseHelper(project.resources);
  exposeObjects(project, project.objects, everywhere);

  const ofScenes = new Set([...inScenes.values()].flatMap((names) => [...names]));
  const forPackages = findForPackages(project);
  for (const name of findAnywhere(project))
    if (!ofScenes.has(name) && !forPackages.has(name)) everywhere.rename('', name);
  return { everywhere: everywhere.getAllResources().items, inScenes };
}

/** Code written by hand can name any resource: then all may be needed. */
function findAnywhere(project: Project): Iterable<string> {
  let hasCode = false;
  walkProject(project, {
    event: (event) => {
      hasCode ||= event instanceof JsCodeEvent && !event.disabled;
    },
  });
  if (hasCode) return project.resources.resources.map(({ name }) => name);
  const used = new ResourcesInUseHelper(project.resources);
  ResourceExposer.exposeWholeProjectResources(project, used);
  return used.getAllResources().items;
}

/** Scripts are loaded by the page, and icons are for the system. */
const findForPackages = ({ resources, platformSpecificAssets }: Project): ReadonlySet<string> =>
  new Set([
    ...resources.resources.flatMap(({ kind, name }) => (kind === 'javascript' ? name : [])),
    ...platformSpecificAssets.resourceNames.values(),
  ]);

function findInScene(project: Project, layout: Layout): ReadonlySet<string> {
  const used = new ResourcesInUseHelper(project.resources);
  exposeObjects(project, layout.objects, used);
  renameResourcesInLayers(layout.layers, expose(used));
  walkSceneAndLinks(project, layout, {
    parameter: (text, { type }) => {
      if (text && familyOf(type) === 'resource') used.rename(resourceKindOf(type), text);
      return text;
    },
  });
  return used.getAllResources().items;
}

const expose = (used: ResourcesInUseHelper) => (kind: string, name: string) =>
  name && used.rename(kind, name);

/** Also of what custom objects are made of. */
function exposeObjects(
  project: Project,
  { objects }: ObjectsContainer,
  used: ResourcesInUseHelper,
  knownTypes = new Set<string>(),
): void {
  for (const object of objects) {
    renameResourcesInObject(object, expose(used));
    const { type } = object;
    if (knownTypes.has(type)) continue;
    knownTypes.add(type);
    const customObject = project.findEventsBasedObject(type);
    for (const { objects: children, layers } of customObject ? variantsOf(customObject) : []) {
      exposeObjects(project, children, used, knownTypes);
      renameResourcesInLayers(layers, expose(used));
    }
  }
}
