import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { useStoreValue } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** Names the project in the title of the window, with a mark while it has unsaved changes. */
export function useWindowTitle({ store, getServices }: Frame): void {
  const storageProvider = getServices().variant.getStorageProvider();
  const hasUnsavedChanges = useHasUnsavedChanges();
  const { backgroundColor } = useContext(UiThemeContext).surface.window;
  const isLocal = storageProvider.internalName === localFileStorageProviderName;
  // The project is mutated in place: the revision signals that its name may have changed.
  useStoreValue(store, ({ projectRevision }) => projectRevision);
  const shownName = useStoreValue(store, ({ currentProject, currentFileMetadata }) =>
    isLocal && currentFileMetadata ? currentFileMetadata.fileIdentifier : currentProject?.getName(),
  );
  const title = [
    ProductConfig.productName,
    shownName && `${shownName}${hasUnsavedChanges ? ' *' : ''}`,
    shownName && !storageProvider.hiddenInSaveDialog && i18n._(storageProvider.name),
  ]
    .filter(Boolean)
    .join(' - ');

  useEffect(() => {
    EditorWindow.setTitle(title);
    EditorWindow.setWindowBackgroundColor(backgroundColor);
  }, [title, backgroundColor]);
}
