/** Every change to the resources of a project. */
import type { Project, Resource } from '@core/library';
import {
  type EditOptions,
  edit,
  refactorWithSteps,
  withEditedAndFormerContent,
} from '@editor/project/edits/edit';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { renameResourcesInProject } from './renameResourcesInProject';
import { applyResourceDefaults } from './resourceKinds';
import { getEmbeddedResourcesMapping, updateResourceJsonMetadata } from './resourceMetadata';

/** Without `change`, reports what has already been changed. */
export const editResources = <Result = void>(
  project: Project,
  change?: () => Result,
  options?: EditOptions,
): Result => edit({ kind: 'resources', place: { project } }, change, options);

/** The origin of files that the user has named by their URLs. */
export const urlOriginName = 'url';

/**
 * Where the project has files of its own, a file that was downloaded is another one than its URL. Those of a store never
 * change, but another URL may have a new file by now.
 */
const isSameFile = (a: Resource, b: Resource): boolean =>
  a.getFile() === b.getFile() ||
  (a.getOriginIdentifier() !== '' &&
    a.getOriginName() !== urlOriginName &&
    a.getOriginIdentifier() === b.getOriginIdentifier() &&
    a.getOriginName() === b.getOriginName());

/**
 * Adds a copy of each resource, frees them, and returns their names in the project. A file that is there already under
 * the same name isn't added twice. A name that stands for another file or kind gets a number.
 */
export function addResourcesToProject(
  project: Project,
  newResources: Resource[],
  options?: EditOptions,
): string[] {
  const resources = project.getResourcesManager();
  const add = (resource: Resource): string => {
    const isSame = (other: Resource) => other.getKind() === resource.getKind() && isSameFile(other, resource);
    const name = generateUniqueName(
      resource.getName(),
      (candidate) => resources.hasResource(candidate) && !isSame(resources.getResource(candidate)),
    );
    resource.setName(name);
    applyResourceDefaults(project, resource);
    const embeddedResourcesMapping = getEmbeddedResourcesMapping(resource);
    // The file may refer to other files than when it was first added.
    if (!resources.addResource(resource) && embeddedResourcesMapping)
      updateResourceJsonMetadata(resources.getResource(name), { embeddedResourcesMapping });
    resource.delete();
    return name;
  };
  return newResources.length === 0 ? [] : editResources(project, () => newResources.map(add), options);
}

/** With everything that refers to it. The name must be free. */
export function renameResource(
  project: Project,
  resource: Resource,
  newName: string,
  options?: EditOptions,
): void {
  const rename = () => {
    const oldName = resource.getName();
    refactorWithSteps([oldName], () => renameResourcesInProject(project, { [oldName]: newName }));
    resource.setName(newName);
  };
  editResources(project, rename, { ...options, refactors: true });
}

/** Their files stay where they are. */
export function removeResources(project: Project, names: readonly string[], options?: EditOptions): void {
  if (names.length > 0)
    editResources(project, () => project.getResourcesManager().removeResources(names), options);
}

/** Returns the names of those that nothing uses: neither the project, nor what an open dialog or undo may put into it. */
export function findUnusedResources(project: Project, kinds: readonly string[]): string[] {
  const findUnused = (kind: string): string[] => {
    const vector = vn.ProjectResourcesAdder.getAllUseless(project, kind);
    const unused = vector.toJSArray();
    vector.delete();
    return unused;
  };
  return withEditedAndFormerContent(() => kinds.flatMap(findUnused));
}

/** Returns how many there were. */
export function removeUnusedResources(project: Project, kinds: readonly string[]): number {
  const names = findUnusedResources(project, kinds);
  if (names.length > 0) console.info(`Removing ${names.length} unused resource(s):`, names);
  removeResources(project, names);
  return names.length;
}

export function moveResources(
  project: Project,
  moved: Resource[],
  target: Resource,
  side: 'before' | 'after',
): void {
  const resources = project.getResourcesManager();
  const position = resources.getResourcePosition(target.getName()) + (side === 'after' ? 1 : 0);
  editResources(project, () =>
    resources.moveResources(
      moved.map((resource) => resource.getName()),
      position,
    ),
  );
}
