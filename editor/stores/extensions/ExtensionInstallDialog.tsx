import type { Project } from '@core/library';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ExtensionDetails, getInstallLabel, isCompatible, type ShownExtension } from './ExtensionDetails';
import { useInstallStoreExtension } from './useInstallStoreExtension';

interface ExtensionInstallDialogProps {
  project: Project;
  extension: ShownExtension;
  onClose(): void;
  /** Opens the extension, which the project has. */
  onEdit?(): void;
  /** Shared with a list that shows what is installed. Without it, the dialog has one of its own. */
  installation?: ReturnType<typeof useInstallStoreExtension>;
  /** Where the extension comes with what the user chooses, it isn't installed here. */
  isReadOnly?: boolean;
}

/** What the store says about an extension, with a button that installs or updates it. */
export function ExtensionInstallDialog({
  project,
  extension,
  onClose,
  onEdit,
  installation,
  isReadOnly = false,
}: ExtensionInstallDialogProps) {
  const ownInstallation = useInstallStoreExtension();
  const { install, isInstalling, cancel } = installation ?? ownInstallation;
  const canInstall = !isReadOnly && isCompatible(extension) && !isInstalling;
  const installIt = () =>
    canInstall && void install({ project, extensionName: extension.name, reason: 'extension' });
  return (
    <Dialog
      open
      id="install-extension-dialog"
      title={extension.fullName}
      maxWidth="sm"
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      onApply={isReadOnly ? onClose : installIt}
      actions={[
        <FlatButton
          key="back"
          label={isInstalling ? t('Cancel') : t('Back')}
          onClick={isInstalling ? cancel : onClose}
        />,
        !isReadOnly && (
          <DialogPrimaryButton
            key="install"
            id="install-extension-button"
            primary
            label={isInstalling ? t('Installing...') : getInstallLabel(project, extension)}
            disabled={!canInstall}
            onClick={installIt}
          />
        ),
      ]}
      secondaryActions={[
        onEdit && (
          <FlatButton key="edit" label={t('Open in editor')} disabled={isInstalling} onClick={onEdit} />
        ),
      ]}
    >
      <ExtensionDetails project={project} extension={extension} />
    </Dialog>
  );
}
