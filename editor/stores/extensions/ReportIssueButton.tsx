/*
 * Renders a button that opens the forum, and puts a question between the click and the page when
 * the installed version isn't the store's. The comparison is made at the click, with the props of
 * the last render.
 */
import type { EventsFunctionsExtension } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { msg, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';

interface ReportIssueButtonProps {
  installed: EventsFunctionsExtension;
  storeVersion: string;
}

/** Opens the forum, in builds that have one. What an update may have mended isn't reported without a question. */
export function ReportIssueButton({ installed, storeVersion }: ReportIssueButtonProps) {
  const { forum } = ProductConfig.communityUrls;
  const { showConfirmation } = useAlertDialogs();
  // Stays below the hook, because React needs the same hooks to run in each render.
  if (!forum) return null;

  async function report(): Promise<void> {
    // Any difference counts, not just an older version: 1.2.0 installed against 1.1.0 in the store
    // also asks.
    const isOutdated = isExtensionFromStore(installed) && installed.getVersion() !== storeVersion;
    const isWanted =
      !isOutdated ||
      (await showConfirmation({
        title: msg('Outdated extension'),
        message: msg(
          'The extension installed in this project is not up to date. Consider upgrading it before reporting any issue.',
        ),
        confirmButtonLabel: msg('Report anyway'),
        dismissButtonLabel: msg('Close'),
      }));
    // Reached at once when nothing is outdated, otherwise after the answer. Closing the dialog
    // ends here without opening anything.
    if (isWanted) EditorWindow.openExternalURL(forum);
  }
  return <FlatButton label={t('Report an issue')} onClick={() => report()} />;
}
