/*
 * Shows the latest release notes in a dialog of their own, below a short introduction with a
 * button to the full list. LatestReleaseNotes does the loading and ends its list with the same
 * button.
 */
import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { LatestReleaseNotes, ReleaseListButton } from './LatestReleaseNotes';

/**
 * It is open for as long as it is mounted, so onClose has to make the caller stop rendering it.
 */
export const WhatsNewDialog = ({ onClose }: { onClose(): void }) => (
  <Dialog
    open
    id="whats-new-dialog"
    title={t("What's new in Varnoth?")}
    maxWidth="md"
    flexColumnBody
    onRequestClose={onClose}
    actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
  >
    <ResponsiveRowStack noMargin alignItems="center" justifyContent="space-between">
      <Text noMargin>{t('Varnoth was upgraded to a new version! Check out the changes.')}</Text>
      <ReleaseListButton label={t('See all the release notes')} />
    </ResponsiveRowStack>
    <LatestReleaseNotes />
  </Dialog>
);
