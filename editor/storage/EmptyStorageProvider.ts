import { msg } from '@foundation/i18n';
import type { StorageProvider } from './StorageProvider';

/** The provider of projects that are stored nowhere yet. */
export const EmptyStorageProvider: StorageProvider = {
  internalName: 'Empty',
  name: msg('No storage'),
  createOperations: () => ({}),
};
