import type { Resource } from '@core/library';
import { pickFiles } from '@foundation/browser/pickFiles';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { showErrorBox, showWarningBox } from '@foundation/messageBoxes';
import { extname } from 'pathe';
import type { ResourceSource } from '../ResourceSource';
import type { ResourceKindMetadata } from '../resourceKinds';
import { updateResourceJsonMetadata } from '../resourceMetadata';
import { makeDeviceFilesSource } from './commonResourceSources';

/** Systems have no type for the files of these kinds, so that some file pickers offer every file. */
const kindsWithoutFileType = ['bitmapFont', 'model3D', 'atlas', 'spine'];

/** Tells the user which files are left out. */
function leaveOutUnusableFiles(
  files: File[],
  { kind, fileExtensions }: Pick<ResourceKindMetadata, 'kind' | 'fileExtensions'>,
): File[] {
  if (!kindsWithoutFileType.includes(kind)) return files;
  const isUsable = ({ name }: File) => fileExtensions.includes(extname(name).slice(1).toLowerCase());
  const unusableNames = files.filter((file) => !isUsable(file)).map(({ name }) => name);
  if (unusableNames.length > 0)
    showWarningBox(
      t('The following file(s) cannot be used for this kind of object: {0}', { 0: unusableNames.join(', ') }),
    );
  return files.filter(isUsable);
}

/** The files become "blob:" URLs, whose content is saved with the project, or uploaded for one in the cloud. */
export const makeUploadSource = ({
  kind,
  fileExtensions,
  createNewResource,
}: ResourceKindMetadata): ResourceSource =>
  makeDeviceFilesSource(`upload-${kind}`, kind, async ({ project, options }) => {
    const pickedFiles = await pickFiles({
      accept: fileExtensions.map((extension) => `.${extension}`).join(),
      multiple: options.multiSelection,
    });
    const files = leaveOutUnusableFiles(pickedFiles, { kind, fileExtensions });
    // Copied: a picked file can't be read any more once it changes on disk.
    const unreadableNames: string[] = [];
    let rawError: unknown;
    const contents = await Promise.all(
      files.map((file) =>
        file.arrayBuffer().catch((error) => {
          unreadableNames.push(file.name);
          rawError = error;
          return null;
        }),
      ),
    );
    if (unreadableNames.length > 0)
      showErrorBox({
        message: t("These files can't be read: {0}", { 0: unreadableNames.join(', ') }),
        rawError,
        errorId: 'unreadable-files',
      });
    return files.flatMap(({ name, type }, index): Resource[] => {
      const content = contents[index];
      if (!content) return [];
      const resource = createNewResource();
      resource.setName(generateUniqueName(name, (other) => project.getResourcesManager().hasResource(other)));
      resource.setFile(URL.createObjectURL(new Blob([content], { type })));
      updateResourceJsonMetadata(resource, { extension: extname(name) });
      return [resource];
    });
  });
