import type { StorageProvider } from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { positionalArgumentsKey } from '@foundation/window/EditorWindow';
import { outlineIcon } from '@ui/outlineIcon';
import { Monitor } from 'lucide-react';
import { getLocalResourceActions } from '../getLocalResourceActions';
import { LocalFolderPickerField } from '../LocalFolderPickerField';
import { getProjectLocation } from './getProjectLocation';
import { createLocalFileOperations } from './localFileOperations';
import { setupLocalResourcesWatcher } from './setupLocalResourcesWatcher';

const ComputerIcon = outlineIcon(Monitor);

/** Projects in files of this computer. */
export const LocalFileStorageProvider: StorageProvider = {
  internalName: localFileStorageProviderName,
  name: msg('Your computer'),
  renderIcon: ({ size }) => <ComputerIcon fontSize={size} />,
  getFileMetadataFromAppArguments: (appArguments) => {
    const [fileIdentifier] = appArguments[positionalArgumentsKey];
    return fileIdentifier === undefined ? null : { fileIdentifier };
  },
  getProjectLocation,
  renderNewProjectSaveAsLocationChooser: ({ setSaveAsLocation, ...options }) => {
    const { dirname, basename, join } = optionalRequire('path')!;
    const { fileIdentifier } = getProjectLocation(options);
    return (
      <LocalFolderPickerField
        fullWidth
        type="create-game"
        value={dirname(fileIdentifier)}
        onChange={(folder) =>
          setSaveAsLocation(
            getProjectLocation({
              ...options,
              saveAsLocation: { fileIdentifier: join(folder, basename(fileIdentifier)) },
            }),
          )
        }
      />
    );
  },
  setupResourcesWatcher: setupLocalResourcesWatcher,
  createOperations: createLocalFileOperations,
  createResourceOperations: () => getLocalResourceActions,
};
