import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import {
  makeDeviceFilesSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';

const makeLocalFileOpenerResourceSource = (kindMetadata: ResourceKindMetadata): ResourceSource => ({
  ...makeDeviceFilesSource(`local-file-opener-${kindMetadata.kind}`, kindMetadata.kind, async (context) =>
    (await import('./selectLocalFiles')).selectLocalFiles(kindMetadata, context),
  ),
  onlyForStorageProvider: localFileStorageProviderName,
});

export const localResourceSources: ResourceSource[] = [
  makeLocalFileOpenerResourceSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.map(makeSource));
