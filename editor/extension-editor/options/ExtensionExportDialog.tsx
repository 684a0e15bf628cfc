/*
 * Offers to save an extension to a file and, where the services allow it, links to the page for
 * sharing it with the community. The dialog hands the project, the extension and the shared
 * extensions context to the export function and reports a failure in an error box. It changes
 * nothing in the extension itself, and closing is left to the owner through onClose.
 */
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { exportEventsFunctionsExtension } from '@editor/extensions/exportEventsFunctionsExtension';
import { isExtensionFromStore } from '@editor/project/extensions';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ExportIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useContext } from 'react';

function SubmissionButton({ isUpdate }: { isUpdate: boolean }) {
  const { codeHostingUrl } = ProductConfig;
  // Both conditions are needed: the asset service must be on, and there must be a base address to
  // put the path behind. Otherwise the dialog simply has one button fewer.
  if (!hasService('asset') || !codeHostingUrl) return null;
  // An extension that came from the store leads to the section on submitting changes; one that
  // didn't leads to a form for a new entry. Both paths start with a slash, so the base address
  // must not end with one.
  const path = isUpdate
    ? '/VarnothApp/Varnoth-extensions#submit-an-extension'
    : '/VarnothApp/Varnoth-community-list/issues/new?template=new-extension.yml';
  return (
    <FlatButton
      label={isUpdate ? t('Submit an update') : t('Submit to the community')}
      onClick={() => EditorWindow.openExternalURL(codeHostingUrl + path)}
    />
  );
}

export function ExtensionExportDialog({ scope, onClose }: { scope: ExtensionScope; onClose(): void }) {
  const { project, eventsFunctionsExtension: extension } = scope;
  const extensions = useContext(EventsFunctionsExtensionsContext);
  // The catch turns a rejected export into an error box, so the click handler can ignore the
  // promise. Neither outcome calls onClose: the dialog stays open, and the user can try again or
  // close it.
  const exportToFile = () =>
    exportEventsFunctionsExtension(project, extension, extensions).catch((rawError: unknown) =>
      showErrorBox({
        message: t("The extension couldn't be exported."),
        rawError,
        errorId: 'extension-export-error',
      }),
    );

  return (
    <Dialog
      open
      title={t('Export extension')}
      maxWidth="sm"
      onRequestClose={onClose}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/extensions/share-extension/" />,
        <SubmissionButton key="submit" isUpdate={isExtensionFromStore(extension)} />,
      ]}
      actions={[
        <FlatButton key="close" label={t('Close')} keyboardFocused onClick={onClose} />,
        <DialogPrimaryButton
          key="export"
          primary
          icon={<ExportIcon />}
          label={t('Export to a file')}
          onClick={() => exportToFile()}
        />,
      ]}
    >
      <Text>
        {t(
          'You can export the extension to a file to easily import it in another project. If your extension is providing useful and reusable functions or behaviors, consider sharing it with the Varnoth community!',
        )}
      </Text>
    </Dialog>
  );
}
