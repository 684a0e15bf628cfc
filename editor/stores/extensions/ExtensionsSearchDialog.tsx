/*
 * Brings extensions into the project in two ways, by installing from the store or by importing
 * files, and treats success alike in both: close, or show a hint. The store list is the body only
 * where the asset service is configured; otherwise a short text points to the other ways. Both
 * ways feed one busy flag, which blocks dismissal and the competing buttons while the project is
 * being changed.
 */
import type { Project } from '@core/library';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { useImportExtension } from '@editor/extensions/install/useInstallExtension';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useExtensions } from '@editor/workbench/useExtensions';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { usePreference } from '@foundation/preferences/usePreference';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { AddIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { DismissableInfoBar } from '@ui/status/DismissableInfoBar';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Import } from 'lucide-react';
import { useContext, useState } from 'react';
import { storePreferences } from '../preferences';
import { ExtensionStoreList } from './ExtensionStoreList';
import { useInstallStoreExtension } from './useInstallStoreExtension';

/**
 * Built once, outside the component: a component type made during rendering would be new each
 * time, and React would remount the icon.
 */
const ImportIcon = outlineIcon(Import);

interface ExtensionsSearchDialogProps {
  project: Project;
  /** What the user has searched elsewhere. */
  initialSearchText?: string;
  onClose: () => void;
  /** For who needs one extension to go on: the dialog closes once there is one more. */
  closesWhenAdded?: boolean;
  /** Makes one of the project's own, where that is of use. */
  onCreateNewExtension?: () => void;
}

/** Adds extensions to the project: from the store, if there is one, or from files. */
export function ExtensionsSearchDialog({
  project,
  initialSearchText,
  onClose,
  closesWhenAdded = false,
  onCreateNewExtension,
}: ExtensionsSearchDialogProps) {
  const { isMobile } = useWindowSize();
  // Without an opener for extension files there is nothing to pick them with, so the import button
  // is left out.
  const canImport = !!useContext(EventsFunctionsExtensionsContext).getEventsFunctionsExtensionOpener();
  const { onWillInstallExtension, onExtensionInstalled } = useExtensions();
  const importExtension = useImportExtension();
  // Kept apart from isInstalling because only an installation can be cancelled: the main button
  // turns into 'Cancel' for that one, but is merely disabled during an import.
  const [isImporting, setIsImporting] = useState(false);
  const { install, isInstalling, cancel } = useInstallStoreExtension();
  // The store list receives this as its isInstalling. An import therefore disables its install
  // button as well, and the end of the import refreshes its 'Already in project' chips.
  const isBusy = isImporting || isInstalling;
  // Set again by each success, so a hint that was hidden comes back after the next extension is
  // added.
  const [isHintShown, setIsHintShown] = useState(false);
  // Hints would cover those of the lesson.
  const isTutorialRunning = !!useContext(InAppTutorialContext).currentlyRunningInAppTutorial;
  // Also decides the shape of the dialog: full height for the list, or a small one for the text.
  const hasStore = hasService('asset');
  // The community list is offered only to users who chose to see experimental extensions, and only
  // if the product has an address for it.
  const showsExperimental = usePreference(storePreferences.showExperimentalExtensions);
  const { extensionList } = ProductConfig.communityUrls;

  // Called by both ways, and only after something was really added. With closesWhenAdded the
  // dialog goes away, so the hint is for those who stay.
  const finishAdding = () => (closesWhenAdded ? onClose() : setIsHintShown(true));

  async function importFiles() {
    // Set before the first await, so the buttons are disabled while files are being picked as well
    // as while they are read.
    setIsImporting(true);
    try {
      // Resolves to the names of what was added. An empty list, as when no file was imported,
      // neither closes the dialog nor shows the hint.
      const names = await importExtension({ project, onWillInstallExtension, onExtensionInstalled });
      if (names.length > 0) finishAdding();
    } finally {
      // Runs after an error too. Otherwise isBusy would stay true, and the dialog could be neither
      // dismissed nor closed with its button.
      setIsImporting(false);
    }
  }

  // The hint is a sibling of the dialog rather than part of its body, so it doesn't take room from
  // the list.
  return (
    <>
      <Dialog
        open
        id="extension-search-dialog"
        title={t('Search for New Extensions')}
        maxWidth={hasStore ? undefined : 'sm'}
        fullHeight={hasStore}
        flexBody={hasStore}
        cannotBeDismissed={isBusy}
        onRequestClose={onClose}
        actions={[
          <DialogPrimaryButton
            key="close"
            id="close-button"
            primary
            label={isInstalling ? t('Cancel') : t('Close')}
            disabled={isImporting}
            onClick={isInstalling ? cancel : onClose}
          />,
        ]}
        secondaryActions={[
          <HelpButton key="help" helpPagePath="/extensions/search" />,
          canImport && (
            <FlatButton
              key="import"
              leftIcon={<ImportIcon />}
              label={isMobile ? t('Import') : t('Import extension')}
              disabled={isBusy}
              onClick={() => importFiles()}
            />
          ),
          onCreateNewExtension && (
            <FlatButton
              key="create"
              leftIcon={<AddIcon />}
              label={isMobile ? t('Create') : t('Create a new extension')}
              disabled={isBusy}
              onClick={onCreateNewExtension}
            />
          ),
          hasStore && showsExperimental && extensionList && (
            <FlatButton
              key="list"
              label={t('Community list')}
              onClick={() => EditorWindow.openExternalURL(extensionList)}
            />
          ),
        ]}
      >
        {hasStore ? (
          <ExtensionStoreList
            project={project}
            initialSearchText={initialSearchText}
            isInstalling={isBusy}
            onCancelInstallation={cancel}
            onInstall={async (extensionName) => {
              // The result is also returned to the list, whose mobile dialog closes only when it
              // is true. A false one leaves everything open, without a hint.
              const isInstalled = await install({ project, extensionName, reason: 'extension' });
              if (isInstalled) finishAdding();
              return isInstalled;
            }}
          />
        ) : (
          <Text>
            {t(
              'All the built-in extensions are already available in your project. To add another one, import an extension file or create a new extension.',
            )}
          </Text>
        )}
      </Dialog>
      {isHintShown && !isTutorialRunning && (
        <DismissableInfoBar
          identifier="extension-installed-explanation"
          message={t(
            "The extension was added to the project. You can now use it in the list of actions/conditions and, if it's a behavior, in the list of behaviors for an object.",
          )}
          hide={() => setIsHintShown(false)}
        />
      )}
    </>
  );
}
