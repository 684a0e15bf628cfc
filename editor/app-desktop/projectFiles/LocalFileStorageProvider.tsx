import { isURL } from '@editor/project/resourceUrls';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { resolveChosenPath } from '@foundation/files/resolveChosenPath';
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { positionalArgumentsKey } from '@foundation/window/EditorWindow';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Monitor } from 'lucide-react';
import { LocalFolderPickerField } from '../LocalFolderPickerField';
import { getLocalResourceActions } from '../resources/getLocalResourceActions';
import { getProjectLocation } from './getProjectLocation';
import { createLocalFileOperations } from './localFileOperations';
import { setupLocalResourcesWatcher } from './setupLocalResourcesWatcher';

const ComputerIcon = outlineIcon(Monitor);

/** Of a project in the cloud, which a window reopens after a crash. Paths have separators or extensions. */
const isProjectId = (identifier: string): boolean => /^[\w-]+$/.test(identifier);

/** Projects in files of this computer. */
export const LocalFileStorageProvider: StorageProvider = {
  internalName: localFileStorageProviderName,
  name: msg('Your computer'),
  renderIcon: ({ size }) => <ComputerIcon fontSize={size} />,
  getFileMetadataFromAppArguments: (appArguments) => {
    const [fileIdentifier] = appArguments[positionalArgumentsKey];
    if (fileIdentifier === undefined || isURL(fileIdentifier) || isProjectId(fileIdentifier)) return null;
    return { fileIdentifier };
  },
  getProjectLocation,
  renderNewProjectSaveAsLocationChooser: ({ setSaveAsLocation, ...options }) => {
    const { dirname, basename, join } = optionalRequire('path')!;
    const { fileIdentifier } = getProjectLocation(options);
    // The folder of a new project is only made with it: users choose among the folders beside it.
    const projectsFolder = dirname(dirname(fileIdentifier));
    const chooseFolder = (typedFolder: string) => {
      if (!typedFolder.trim()) return setSaveAsLocation(null);
      const folder = resolveChosenPath(projectsFolder, typedFolder);
      const saveAsLocation = { fileIdentifier: join(folder, basename(fileIdentifier)) };
      setSaveAsLocation(getProjectLocation({ ...options, saveAsLocation }));
    };
    return (
      <LocalFolderPickerField
        fullWidth
        type="create-game"
        value={dirname(fileIdentifier)}
        defaultPath={projectsFolder}
        onChange={chooseFolder}
      />
    );
  },
  setupResourcesWatcher: setupLocalResourcesWatcher,
  createOperations: createLocalFileOperations,
  createResourceOperations: () => getLocalResourceActions,
};
