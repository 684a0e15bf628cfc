import type { Resource } from '@core/library';
import { findEmbeddedResources } from '@editor/resources/findEmbeddedResources';
import {
  copyAllToProjectFolder,
  getProjectFolder,
  isPathInProjectFolder,
} from '@editor/resources/localResourceFiles';
import { getAllPaths, makeLocalResource } from '@editor/resources/makeLocalResource';
import { rememberPickedFiles } from '@editor/resources/outsideFiles';
import type { ResourceSourceContext } from '@editor/resources/ResourceSource';
import type { ResourceKindMetadata } from '@editor/resources/resourceKinds';
import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';

function shouldCopyOutsideFiles({ resourcesImporationBehavior }: ResourceSourceContext): boolean {
  if (resourcesImporationBehavior !== 'ask') return resourcesImporationBehavior === 'import';
  return EditorWindow.showConfirmDialog(
    t(
      'This/these file(s) are outside the project folder. Would you like to make a copy of them in your project folder first (recommended)?',
    ),
  );
}

/** Projects name no files on other servers: it would be looked for on their own. */
function isOutOfReach(projectFolder: string, path: string): boolean {
  const { resolve } = optionalRequire('path')!;
  // Only Windows has such files, and the letter case of a server's name doesn't matter there.
  return resolve(projectFolder, path).toLowerCase() !== resolve(path).toLowerCase();
}

/**
 * Lets the user choose files of the computer, and returns a new resource for each, which the caller adds to the project.
 * The files that these refer to are added here.
 */
export async function selectLocalFiles(
  { kind, fileExtensions }: ResourceKindMetadata,
  context: ResourceSourceContext,
): Promise<Resource[]> {
  const { project, options } = context;
  const { dirname } = optionalRequire('path')!;
  const projectFolder = getProjectFolder(project);
  const chosenPaths = await optionalRequire('dialog')!.promises.showOpenDialog({
    title: t('Choose a file'),
    properties: options.multiSelection ? ['openFile', 'multiSelections'] : ['openFile'],
    filters: [{ name: t('Supported files'), extensions: fileExtensions }],
    defaultPath: context.getLastUsedPath(project, kind) || projectFolder,
  });
  if (!chosenPaths[0]) return [];
  context.setLastUsedPath(project, kind, dirname(chosenPaths[0]));

  const files = await Promise.all(
    chosenPaths.map(async (fullPath) => ({
      resourceKind: kind,
      fullPath,
      embeddedResources: await findEmbeddedResources(kind, fullPath),
    })),
  );
  const paths = files.flatMap(getAllPaths);
  const shouldCopy =
    paths.some((path) => isOutOfReach(projectFolder, path)) ||
    (paths.some((path) => !isPathInProjectFolder(project, path)) && shouldCopyOutsideFiles(context));
  const usedPaths = shouldCopy ? await copyAllToProjectFolder(project, paths) : paths;
  const copies = new Map(paths.map((path, index) => [path, usedPaths[index]!]));
  // Not the files that these refer to: the user hasn't seen their paths.
  await rememberPickedFiles(
    project,
    chosenPaths.filter((path) => copies.get(path) === path),
  );
  return files.map((file) => makeLocalResource(project, file, { copies }));
}
