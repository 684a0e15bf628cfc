import { t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { communityUrls, TextWithLink } from '../about/communityLinks';
import { LanguageSelector } from './LanguageSelector';
import { SettingsRow } from './SettingsRow';

export const LanguageDialog = ({ onClose }: { onClose(): void }) => (
  <Dialog
    open={hasService('user')}
    title={t('Language')}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    secondaryActions={[
      <FlatButton
        key="report"
        label={t('Report a wrong translation')}
        onClick={() => EditorWindow.openExternalURL(communityUrls.translationReports)}
      />,
    ]}
  >
    <SettingsRow label={t('Choose Varnoth language')}>
      <LanguageSelector />
    </SettingsRow>
    <TextWithLink
      id="You can <0>help translate Varnoth into your language</0>."
      href={communityUrls.translationProject}
    />
  </Dialog>
);
