/**
 * A project from elsewhere can name any file of this computer as a resource, and its game can send that file away. So
 * a file outside of the project's folder only goes into a game once the user has picked or confirmed it here. That is
 * stored on this computer, by real paths, and never in the project.
 */
import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { ConfirmOptions } from '@ui/dialogs/AlertDialogContext';
import { getAllResources } from './getAllResources';
import { getProjectFolder } from './localResourceFiles';

export interface OutsideFile {
  resourceName: string;
  /** The absolute path that the resource names. */
  path: string;
  /** Where that leads, through links. */
  realPath: string;
}

const getStorageKey = (project: Project): string => `vn-confirmed-outside-files:${project.getProjectFile()}`;

function getConfirmedPaths(project: Project): Set<string> {
  try {
    return new Set(JSON.parse(localStorage.getItem(getStorageKey(project)) ?? '[]'));
  } catch {
    // The user is asked again.
    return new Set();
  }
}

function addConfirmedPaths(project: Project, realPaths: string[]): void {
  const paths = new Set([...getConfirmedPaths(project), ...realPaths]);
  try {
    localStorage.setItem(getStorageKey(project), JSON.stringify([...paths]));
  } catch (error) {
    console.error('[outsideFiles] Unable to store the confirmed files:', error);
  }
}

const findRealPathsOutside = (project: Project, paths: string[]): Promise<(string | null)[]> =>
  optionalRequire('fs')!.promises.findFilesOutside(
    project.getProjectFile() ? getProjectFolder(project) : null,
    paths,
  );

/** Records that the user has chosen these files for the project. Those inside of its folder need no record. */
export async function rememberPickedFiles(project: Project, absolutePaths: string[]): Promise<void> {
  if (!optionalRequire('fs')) return;
  const realPaths = (await findRealPathsOutside(project, absolutePaths)).filter((path) => path !== null);
  if (realPaths.length > 0) addConfirmedPaths(project, realPaths);
}

/** The files that no game and no copy of the project may get yet. None in a browser. */
export async function findUnconfirmedOutsideFiles(project: Project): Promise<OutsideFile[]> {
  const paths = optionalRequire('path');
  if (!paths || !optionalRequire('fs')) return [];
  const folder = getProjectFolder(project);
  const files = getAllResources(project.getResourcesManager())
    .filter((resource) => resource.getFile() && !isURL(resource.getFile()))
    .map((resource) => ({
      resourceName: resource.getName(),
      path: paths.resolve(folder, resource.getFile()),
    }));
  const realPaths = await findRealPathsOutside(
    project,
    files.map(({ path }) => path),
  );
  const confirmed = getConfirmedPaths(project);
  return files.flatMap((file, index) => {
    const realPath = realPaths[index];
    return realPath && !confirmed.has(realPath) ? [{ ...file, realPath }] : [];
  });
}

/** Asks about the unconfirmed files, if there are any. Returns false when they stay out, as in a command-line run. */
export async function confirmOutsideFiles(
  project: Project,
  showConfirmation: (options: ConfirmOptions) => Promise<boolean>,
): Promise<boolean> {
  const realPaths = [
    ...new Set((await findUnconfirmedOutsideFiles(project)).map(({ realPath }) => realPath)),
  ];
  if (realPaths.length === 0) return true;
  if (EditorWindow.isRunningCommandFromCli()) return false;
  const isConfirmed = await showConfirmation({
    level: 'warning',
    title: msg('This project uses files outside of its folder'),
    message: msg(
      'The game can read these files of your computer, and send them anywhere. Only include them if you know that they belong to the game.\n\n{files}',
      { files: realPaths.map((path) => `- ${escapeMarkdown(path)}`).join('\n') },
    ),
    confirmButtonLabel: msg('Include them'),
    dismissButtonLabel: msg('Leave them out'),
    makeDismissButtonPrimary: true,
  });
  if (isConfirmed) addConfirmedPaths(project, realPaths);
  return isConfirmed;
}
