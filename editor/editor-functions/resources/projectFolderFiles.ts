/** Makes resources of the files that an agent finds, or has written, in the project's folder. */
import type { Project } from '@core/library';
import { findEmbeddedResources } from '@editor/resources/findEmbeddedResources';
import { getProjectFolder, isPathInProjectFolder } from '@editor/resources/localResourceFiles';
import { getAllPaths, makeLocalResource } from '@editor/resources/makeLocalResource';
import { addResourcesToProject } from '@editor/resources/resourceEdits';
import { untilAborted } from '@foundation/async/untilAborted';
import { optionalRequire } from '@foundation/optionalRequire';
import { refuse } from '../model/results';
import { chooseResourceKind, type ResourceAddition } from './resourceAdditions';

/** Null in a browser, and for a project that isn't saved on this computer. */
export const findProjectFolder = (project: Project): string | null =>
  optionalRequire('path')?.isAbsolute(project.getProjectFile()) ? getProjectFolder(project) : null;

/** Returns the change line, or throws. */
export async function addProjectFolderFile(
  project: Project,
  filePath: string,
  { resource_name, resource_kind }: ResourceAddition,
  signal: AbortSignal | undefined,
): Promise<string> {
  // `refuse` throws, so everything below has a folder. A folder also means that
  // `optionalRequire('path')` gave a module, which is why the `!` on it holds.
  const folder =
    findProjectFolder(project) ??
    refuse(
      `The project has no folder on this computer: ask the user to add "${filePath}" in the editor. Skipped.`,
    );
  // Chosen from the name alone, so an unsupported extension is refused before the disk is read.
  const { kind } = chooseResourceKind(filePath, resource_kind);
  // `resolve` lets an absolute `filePath` replace the folder, and follows `..`: in the folder
  // `/games/demo`, `assets/hero.png` gives `/games/demo/assets/hero.png`, but `../hero.png` gives
  // `/games/hero.png`. The result has to pass `checkIsFileOfFolder` before it is used.
  const fullPath = optionalRequire('path')!.resolve(folder, filePath);
  const findFile = async () => {
    await checkIsFileOfFolder(project, fullPath, `"${filePath}"`);
    const embeddedResources = await findEmbeddedResources(kind, fullPath);
    // The files that this one refers to go through the same check, one after the other. The first
    // that is refused rejects the whole addition, while the project is still unchanged.
    for (const path of embeddedResources.flatMap(getAllPaths))
      await checkIsFileOfFolder(project, path, `"${path}", which "${filePath}" refers to,`);
    return { resourceKind: kind, fullPath, embeddedResources };
  };
  const file = await untilAborted(findFile(), signal);

  const editOptions = { origin: 'tool' } as const;
  const resource = makeLocalResource(project, file, { editOptions });
  if (resource_name?.trim()) resource.setName(resource_name);
  // Taken before the addition, because afterwards the list would hold the new name too. A returned
  // name that is in it belongs to a resource that the project already had. No `await` stands
  // between this line and the addition, so no other edit can slip in.
  const knownNames = project.getResourcesManager().getAllResourceNames().toJSArray();
  const [name] = addResourcesToProject(project, [resource], editOptions);
  return knownNames.includes(name!)
    ? `The file "${filePath}" already is the ${kind} resource "${name}".`
    : `Added the ${kind} resource "${name}" (from the file "${filePath}").`;
}

/** Resources are published with the game, so no other file of the computer may become one, not even through a link. */
async function checkIsFileOfFolder(project: Project, path: string, label: string): Promise<void> {
  const fs = optionalRequire('fs')!.promises;
  const folder = getProjectFolder(project);
  if (!isPathInProjectFolder(project, path) || !(await fs.isReallyInside(folder, path)))
    refuse(`${label} is outside of the project's folder (${folder}): copy it there first. Skipped.`);
  const stats = await fs.stat(path).catch(() => null);
  if (!stats?.isFile) refuse(`${label} is not a file in the project's folder (${folder}). Skipped.`);
}
