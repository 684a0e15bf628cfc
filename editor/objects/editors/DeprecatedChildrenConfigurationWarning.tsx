/*
 * Shows a fixed warning that leads users from children configurations to variants; the link is
 * inserted into the translated text as a parameter, so translations need not contain the address.
 */
import { getHelpLink } from '@foundation/helpLinks';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';

export const DeprecatedChildrenConfigurationWarning = () => (
  <NoticeMessage kind="warning">
    <MarkdownText
      source={t(
        'Children configurations are deprecated. This [migration documentation]({url}) can help you use variants instead.',
        {
          url: getHelpLink('/objects/custom-objects-prefab-template/migrate-to-variants/'),
        },
      )}
    />
  </NoticeMessage>
);
