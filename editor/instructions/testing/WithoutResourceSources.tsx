import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import type { ReactNode } from 'react';

const resourceManagementProps: ResourceManagementProps = {
  getStorageProvider: () => ({ internalName: 'LocalFile' }) as StorageProvider,
  getStorageProviderResourceOperations: () => null,
  resourceSources: [],
  resourceExternalEditors: [],
  resourceCustomPropertyConfigs: [],
  onChooseResource: () => Promise.reject(new Error('There is no resource source here.')),
  async onFetchNewlyAddedResources() {},
};

/** What resource fields need around them. */
export const WithoutResourceSources = ({ children }: { children: ReactNode }) => (
  <ResourceManagementContext value={resourceManagementProps}>{children}</ResourceManagementContext>
);
