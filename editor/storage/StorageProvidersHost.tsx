import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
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
  /** The "Empty" provider when there is none. */
  getStorageProvider(): StorageProvider;
  /**
   * The operations of a provider, which becomes the current one if it can open projects; without an argument, those of
   * the current one.
   */
  getStorageProviderOperations(storageProvider?: StorageProvider | null): StorageProviderOperations;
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

/** The provider of the open project, with what it can do. */
interface CurrentStorage {
  provider: StorageProvider;
  operations: StorageProviderOperations;
  resourceOperations: StorageProviderResourceOperations | null;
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

  const open = useStableCallback(
    (provider: StorageProvider): CurrentStorage => ({
      provider,
      operations: provider.createOperations({
        setDialog: (render) => setRenderDialog(() => render),
        closeDialog: () => setRenderDialog(null),
        authenticatedUser,
      }),
      resourceOperations: provider.createResourceOperations?.({ authenticatedUser }) ?? null,
    }),
  );
  const current = useRef<CurrentStorage>(undefined);
  current.current ??= open(atStartUp.provider);

  const access = useMemo(
    (): StorageProvidersAccess => ({
      storageProviders,
      initialFileMetadataToOpen: atStartUp.fileMetadata,
      getStorageProvider: () => current.current!.provider,
      getStorageProviderResourceOperations: () => current.current!.resourceOperations,
      getStorageProviderOperations(provider) {
        if (!provider || provider === current.current!.provider) return current.current!.operations;
        const opened = open(provider);
        // Others, such as a download, only serve a single copy.
        if (opened.operations.onOpen) {
          current.current = opened;
          forceUpdate();
        }
        return opened.operations;
      },
    }),
    [storageProviders, atStartUp.fileMetadata],
  );
  return (
    <>
      {children(access)}
      {renderDialog?.()}
    </>
  );
}
