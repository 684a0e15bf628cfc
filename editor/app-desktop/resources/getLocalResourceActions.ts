/*
 * Builds the menu entries that act on a resource's file or on the whole project folder. Opening a
 * file first checks its name and the name of the file it really leads to, and falls back to
 * showing it in its folder. The scan compares the files on disk with those of the resources and
 * adds the rest, and the cleanup does the reverse by removing resources whose file is gone. Paths
 * and files are looked up on click, not when the menu is built.
 */
import type { Project } from '@core/library';
import { linkEmbeddedResources } from '@editor/resources/linkEmbeddedResources';
import { getLocalResourceFullPath, getResourceFilePathStatuses } from '@editor/resources/localResourceFiles';
import { addResourcesToProject, removeResources } from '@editor/resources/resourceEdits';
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import type { StorageProviderResourceOperations } from '@editor/storage/StorageProvider';
import { i18n, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { optionalRequire } from '@foundation/optionalRequire';
import { isWindows } from '@foundation/window/platform';
import { splitFolderNames } from '../projectFiles/splitProject';

/** What a resource's context menu offers for its file on this computer. */
export const getLocalResourceActions: StorageProviderResourceOperations = ({
  project,
  resource,
  informUser,
}) => {
  // A function, so that a click uses the name that the resource has by then.
  const getFile = () => getLocalResourceFullPath(project, resource.getName());
  const system = optionalRequire('system')!.promises;
  return [
    { label: t('Locate file'), click: () => system.showItemInFolder(getFile()) },
    {
      label: t('Open file'),
      click: async () => {
        if (await isSafeToOpen(getFile())) {
          // The call can report a problem as its result or by rejecting. String turns a rejection
          // into text as well, so both end in the same message.
          const problem = await system.openPath(getFile()).catch(String);
          if (problem)
            showErrorBox({
              message: t('Unable to open this file.'),
              rawError: problem,
              errorId: 'open-resource',
            });
          return;
        }
        await system.showItemInFolder(getFile());
        informUser({ message: t('Opening this file could start a program, so it is shown in its folder.') });
      },
    },
    {
      label: t('Copy file path'),
      click: async () => {
        await optionalRequire('clipboard')!.promises.writeText(getFile());
        informUser({ message: t('Resource file path copied to clipboard') });
      },
    },
    { type: 'separator' },
    {
      label: t('Scan in the project folder for...'),
      submenu: allResourceKinds.map((kind) => ({
        label: i18n._(kind.displayName),
        click: async () => {
          const count = await addUnusedFiles(project, kind).catch((rawError) =>
            showErrorBox({
              message: t('The project folder could not be searched.'),
              rawError,
              errorId: 'scan-project-folder',
            }),
          );
          // Only a failed scan, which has already shown its error, leaves this undefined. A count
          // of 0 goes on and gets a message of its own.
          if (count === undefined) return;
          informUser({
            message: t(
              '{count, plural, =0 {No other files of this kind were found.} one {# file was added.} other {# files were added.}}',
              { count },
            ),
          });
        },
      })),
    },
    {
      label: t('Remove resources with invalid path'),
      click: () => removeResourcesWithoutFile(project),
    },
  ];
};

/** Projects can name any file, or a link to one, and the system runs the programs that it is asked to open. */
async function isSafeToOpen(path: string): Promise<boolean> {
  // Asks where the path really leads. If nothing comes back, the path stands for itself in the
  // check below.
  const [realPath] = await optionalRequire('fs')!.promises.findFilesOutside(null, [path]);
  // The known kinds of resources serve as the list of what may be opened, so an extension that
  // none of them has, such as .bat, is refused.
  const extensions = allResourceKinds
    // Windows runs scripts, too.
    .filter(({ kind }) => kind !== 'javascript' || !isWindows())
    .flatMap(({ fileExtensions }) => fileExtensions);
  // Both names have to pass: link.png that leads to run.bat fails on the second. Case is ignored,
  // so Hero.PNG passes, and the dot keeps a name that merely ends in "png" from matching.
  return [path, realPath ?? path].every((file) =>
    extensions.some((extension) => file.toLowerCase().endsWith(`.${extension}`)),
  );
}

/** As resources, the files in which the project is stored would end up in the game. */
const isPartOfProject = (project: Project, file: string): boolean =>
  file === optionalRequire('path')!.basename(project.getProjectFile()) ||
  (project.isFolderProject() &&
    splitFolderNames.some((folder) => file.startsWith(`${folder}/`) && file.endsWith('.json')));

/** Returns how many there were. */
async function addUnusedFiles(project: Project, kind: ResourceKindMetadata): Promise<number> {
  const { dirname, relative } = optionalRequire('path')!;
  const folder = dirname(project.getProjectFile());
  const resources = project.getResourcesManager();
  const extensions = kind.fileExtensions.map((extension) => `.${extension}`);
  const files = await optionalRequire('fs')!.promises.findFiles(folder, extensions);

  const found = new vn.VectorString();
  // Resources name their files relative to the project, so the absolute paths from the search
  // would match none of them.
  for (const file of files) found.push_back(relative(folder, file));
  const unused = resources.findFilesNotInResources(found);
  const makeResource = (file: string) => {
    const resource = kind.createNewResource();
    resource.setName(file);
    resource.setFile(file);
    return resource;
  };
  // In a scan for JSON, game.json is left out when it is the project's own file, while
  // enemies.json beside it is added. The names must be read before the vectors are deleted below.
  const added = unused.toJSArray().filter((file) => !isPartOfProject(project, file));
  // Objects of the core library such as these vectors aren't freed by garbage collection, so each
  // needs its delete().
  found.delete();
  unused.delete();
  addResourcesToProject(project, added.map(makeResource));
  // Comes after the new resources are in the project, so that they are there when embedded files
  // are linked.
  await linkEmbeddedResources(project);
  return added.length;
}

async function removeResourcesWithoutFile(project: Project): Promise<void> {
  // The statuses are complete before anything is removed. Only "error" leads to removal; a
  // resource with any other status, such as one with a web address, stays.
  const statuses = [...(await getResourceFilePathStatuses(project))];
  removeResources(
    project,
    statuses.flatMap(([name, status]) => (status === 'error' ? name : [])),
  );
}
