import type { Resource } from '@core/library';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import { updateResourceJsonMetadata } from '@editor/resources/resourceMetadata';
import {
  makeDeviceFilesSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { pickFiles } from '@foundation/browser/pickFiles';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { extname } from 'pathe';

/** The files become "blob:" URLs, whose content is saved with the project. */
const makeUploadSource = ({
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

export const browserResourceSources: ResourceSource[] = [
  makeUploadSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.map(makeSource));
