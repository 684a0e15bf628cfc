/*
 * Shows the language selector with links for reporting a wrong translation and for helping to
 * translate. The selector stores the choice itself as soon as it changes, so the dialog has no
 * state and its only main action is closing.
 */
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { TextWithLink } from '@ui/text/TextWithLink';
import { LanguageSelector } from './LanguageSelector';
import { SettingsRow } from './SettingsRow';

export function LanguageDialog({ onClose }: { onClose(): void }) {
  // Either address can be missing from the configuration. Its button or text is then left out,
  // which is why both are tested before use.
  const { translationProject, translationReports } = ProductConfig.communityUrls;
  return (
    <Dialog
      open={hasService('user')}
      title={t('Language')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        !!translationReports && (
          <FlatButton
            key="report"
            label={t('Report a wrong translation')}
            onClick={() => EditorWindow.openExternalURL(translationReports)}
          />
        ),
      ]}
    >
      <SettingsRow label={t('Choose Varnoth language')}>
        <LanguageSelector />
      </SettingsRow>
      {!!translationProject && (
        <TextWithLink
          id="You can <0>help translate Varnoth into your language</0>."
          href={translationProject}
        />
      )}
    </Dialog>
  );
}
