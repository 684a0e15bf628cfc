/** The files of resources on this computer. In a browser, resources only have URLs. */
import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { getUniqueFilePathInFolder } from '@foundation/files/getUniqueFilePathInFolder';
import { isPathInsideFolder } from '@foundation/files/isPathInsideFolder';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { optionalRequire } from '@foundation/optionalRequire';
import { getAllResources } from './getAllResources';
import { findModelCompanionFiles } from './modelCompanionFiles';

/** Empty for a resource that isn't there; URLs stay what they are. */
export function getLocalResourceFullPath(project: Project, resourceName: string): string {
  const resources = project.getResourcesManager();
  if (!resources.hasResource(resourceName)) return '';
  const file = resources.getResource(resourceName).getFile();
  const path = optionalRequire('path');
  return path && !isURL(file) ? path.resolve(path.dirname(project.getProjectFile()), file) : file;
}

/** On the desktop only. */
export const getProjectFolder = (project: Project): string =>
  optionalRequire('path')!.dirname(project.getProjectFile());

export const isPathInProjectFolder = (project: Project, path: string): boolean =>
  isPathInsideFolder(getProjectFolder(project), path);

/** "error" for a file that is missing, "warning" for one that isn't in the project's folder. */
export type ResourceFilePathStatus = '' | 'error' | 'warning';

/** An absolute path, a step up, or a backslash. */
const mayLeaveFolder = /^\/|\.\.|[:\\]/;

/** By the name of the resource. Those whose file is a URL, or that have none, are left out. */
export async function getResourceFilePathStatuses(
  project: Project,
): Promise<Map<string, ResourceFilePathStatus>> {
  const fs = optionalRequire('fs')?.promises;
  const paths = optionalRequire('path');
  if (!fs || !paths) return new Map();
  const folder = getProjectFolder(project);
  const files = getAllResources(project.getResourcesManager())
    .filter(({ file }) => file && !isURL(file))
    .map(({ name, file }) => {
      // Resolving thousands of plain paths would block the page for several frames.
      if (!mayLeaveFolder.test(file)) return { name, path: `${folder}/${file}`, isInside: true };
      const path = paths.resolve(folder, file);
      return { name, path, isInside: isPathInsideFolder(folder, path) };
    });
  const missing = new Set(await fs.findMissing(files.map(({ path }) => path)));
  const getStatus = ({ path, isInside }: (typeof files)[number]): ResourceFilePathStatus => {
    if (missing.has(path)) return 'error';
    return isInside ? '' : 'warning';
  };
  return new Map(files.map((file) => [file.name, getStatus(file)]));
}

/**
 * Copies the files that are outside of the project's folder into it, without replacing any. Returns the path to use for
 * each, in their order: the original one when it could not be copied.
 */
export async function copyAllToProjectFolder(project: Project, paths: string[]): Promise<string[]> {
  const fs = optionalRequire('fs')?.promises;
  const path = optionalRequire('path');
  if (!fs || !path) return paths;

  const folder = getProjectFolder(project);
  const reportFailure = (rawError: unknown, names: string) =>
    showErrorBox({
      message: t('Not copied to your project folder, but used where it is: {names}', { names }),
      rawError,
      errorId: 'copy-to-project-folder',
    });
  const entries = await fs.readFolder(folder).catch((error) => reportFailure(error, paths.join(', ')));
  if (!entries) return paths;
  // Names are reserved at once: two files of one name must not aim at the same target.
  const takenPaths = new Set(entries.map(({ name }) => path.join(folder, name).toLowerCase()));
  const outsidePaths = new Set(paths.filter((file) => !isPathInsideFolder(folder, file)));
  const copies = new Map<string, string>();
  await Promise.all(
    [...outsidePaths].map(async (source) => {
      const name = path.basename(source);
      const companions = await findModelCompanionFiles(source);
      // A model with textures beside it gets a folder: those of other models often have the same names.
      const ownFolder =
        companions.length > 0 &&
        getUniqueFilePathInFolder(folder, takenPaths, path.basename(name, path.extname(name)));
      const destination = ownFolder
        ? path.join(ownFolder, name)
        : getUniqueFilePathInFolder(folder, takenPaths, name);
      try {
        for (const file of [...companions, name]) {
          const target = ownFolder ? path.join(ownFolder, file) : destination;
          await fs.makeFolder(path.dirname(target));
          await fs.copy(path.join(path.dirname(source), file), target);
        }
        copies.set(source, destination);
      } catch (error) {
        reportFailure(error, name);
      }
    }),
  );
  return paths.map((file) => copies.get(file) ?? file);
}
