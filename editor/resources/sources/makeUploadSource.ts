import type { Resource } from '@core/library';
import { pickFiles } from '@foundation/browser/pickFiles';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { extname } from 'pathe';
import type { ResourceSource } from '../ResourceSource';
import type { ResourceKindMetadata } from '../resourceKinds';
import { updateResourceJsonMetadata } from '../resourceMetadata';
import { makeDeviceFilesSource } from './commonResourceSources';

/** The files become "blob:" URLs, whose content is saved with the project, or uploaded for one in the cloud. */
export const makeUploadSource = ({
  kind,
  fileExtensions,
  createNewResource,
}: ResourceKindMetadata): ResourceSource =>
  makeDeviceFilesSource(`upload-${kind}`, kind, async ({ project, options }) => {
    const files = await pickFiles({
      accept: fileExtensions.map((extension) => `.${extension}`).join(),
      multiple: options.multiSelection,
    });
    // Copied: a picked file can't be read any more once it changes on disk.
    const contents = await Promise.all(files.map((file) => file.arrayBuffer()));
    return files.map(({ name, type }, index): Resource => {
      const resource = createNewResource();
      resource.setName(generateUniqueName(name, (other) => project.getResourcesManager().hasResource(other)));
      resource.setFile(URL.createObjectURL(new Blob([contents[index]!], { type })));
      updateResourceJsonMetadata(resource, { extension: extname(name) });
      return resource;
    });
  });
