/*
 * Builds the desktop's list of resource sources by calling each maker with each resource kind. The
 * list is grouped by maker, in the order of the array, and by kind within a maker. A maker that
 * returns null or undefined for a kind adds nothing to it.
 */
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import {
  makeDeviceFilesSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { makeUploadSource } from '@editor/resources/sources/makeUploadSource';
import { cloudStorageProviderName, localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { makeResourceStoreSource } from '@editor/stores/resources/makeResourceStoreSource';

/**
 * The storage provider is set after the spread, so it wins over one that the common source may
 * bring. The file picker's module is loaded when it is first needed.
 */
const makeLocalFileOpenerResourceSource = (kindMetadata: ResourceKindMetadata): ResourceSource => ({
  ...makeDeviceFilesSource(`local-file-opener-${kindMetadata.kind}`, kindMetadata.kind, async (context) =>
    (await import('./selectLocalFiles')).selectLocalFiles(kindMetadata, context),
  ),
  onlyForStorageProvider: localFileStorageProviderName,
});

const makeCloudUploadSource = (kindMetadata: ResourceKindMetadata): ResourceSource => ({
  ...makeUploadSource(kindMetadata),
  onlyForStorageProvider: cloudStorageProviderName,
});

export const localResourceSources: ResourceSource[] = [
  makeLocalFileOpenerResourceSource,
  makeCloudUploadSource,
  makeResourceStoreSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.flatMap((kind) => makeSource(kind) ?? []));
