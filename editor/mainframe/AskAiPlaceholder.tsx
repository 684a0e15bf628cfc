/*
 * Fills a tab with an icon, a short message and, where the live MCP server is supported, a button
 * that opens its setup dialog. It keeps no state of its own: the flag and the dialog opener both
 * come from the context.
 */
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { Sparkles } from 'lucide-react';
import { useContext } from 'react';

export const AskAiIcon = outlineIcon(Sparkles);

/** Until the assistant is built, its tab leads to the agents that users bring along. */
export function AskAiPlaceholder() {
  // One flag picks the longer message and shows the button, so the text doesn't mention connecting
  // an agent where there is no button for it.
  const { isSupported, openSetupDialog } = useContext(LiveMcpServerContext);
  return (
    <div
      style={{
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: 12,
        padding: 16,
        textAlign: 'center',
      }}
    >
      <AskAiIcon style={{ fontSize: 40, opacity: 0.35 }} />
      <Text noMargin color="secondary">
        {isSupported
          ? t("The assistant isn't there yet, but you can let your own AI agent edit the project.")
          : t("The assistant isn't there yet.")}
      </Text>
      {isSupported && <FlatButton label={t('Connect an AI agent')} onClick={openSetupDialog} />}
    </div>
  );
}
