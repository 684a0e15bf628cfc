import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import type { AppArguments } from '@foundation/window/EditorWindow';
import { type ReactNode, useContext, useMemo, useRef, useState } from 'react';
import type {
  FileMetadata,
  StorageProvider,
  StorageProviderOperations,
  StorageProviderResourceOperations,
} from './StorageProvider';

/** The context value of `StorageProvidersHost`. */
export interface StorageProvidersAccess {
  storageProviders: StorageProvider[];
  /** That of the open project. Whatever awaits something takes it before. */
  getStorageProvider(): StorageProvider;
  /** Called once a project was opened or saved there. */
  setStorageProvider(storageProvider: StorageProvider): void;
  /** By default, those of the open project's provider. */
  getStorageProviderOperations(storageProvider?: StorageProvider): StorageProviderOperations;
  getStorageProviderResourceOperations(): StorageProviderResourceOperations | null;
  /** The project that the application was started with. */
  initialFileMetadataToOpen: FileMetadata | null;
}

interface StorageProvidersHostProps {
  storageProviders: StorageProvider[];
  defaultStorageProvider: StorageProvider;
  appArguments: AppArguments;
  children(access: StorageProvidersAccess): ReactNode;
}

/** The first provider that understands the startup arguments. */
function chooseAtStartUp({
  storageProviders,
  defaultStorageProvider,
  appArguments,
}: StorageProvidersHostProps): { provider: StorageProvider; fileMetadata: FileMetadata | null } {
  const candidates = storageProviders.flatMap((provider) => {
    const fileMetadata = provider.getFileMetadataFromAppArguments?.(appArguments);
    return fileMetadata ? [{ provider, fileMetadata }] : [];
  });
  if (candidates.length > 1)
    console.warn('More than one storage provider can understand the app arguments. Selecting the first one.');
  return candidates[0] ?? { provider: defaultStorageProvider, fileMetadata: null };
}

/** Knows where the open project is stored, and shows the dialogs with which providers ask for a place. */
export function StorageProvidersHost(props: StorageProvidersHostProps) {
  const { storageProviders, children } = props;
  const authenticatedUser = useContext(AuthenticatedUserContext);
  const [atStartUp] = useState(() => chooseAtStartUp(props));
  const [renderDialog, setRenderDialog] = useState<(() => ReactNode) | null>(null);
  const forceUpdate = useForceUpdate();

  const current = useRef(atStartUp.provider);

  const access = useMemo(
    (): StorageProvidersAccess => ({
      storageProviders,
      initialFileMetadataToOpen: atStartUp.fileMetadata,
      getStorageProvider: () => current.current,
      setStorageProvider(provider) {
        current.current = provider;
        forceUpdate();
      },
      getStorageProviderOperations: (provider = current.current) =>
        provider.createOperations({
          setDialog: (render) => setRenderDialog(() => render),
          closeDialog: () => setRenderDialog(null),
          authenticatedUser,
        }),
      getStorageProviderResourceOperations: () =>
        current.current.createResourceOperations?.({ authenticatedUser }) ?? null,
    }),
    [storageProviders, atStartUp.fileMetadata, authenticatedUser, forceUpdate],
  );
  return (
    <>
      {children(access)}
      {renderDialog?.()}
    </>
  );
}
