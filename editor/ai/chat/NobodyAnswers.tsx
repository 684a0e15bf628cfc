import { connectAi } from '@editor/commands/connectAi';
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useContext } from 'react';
import type { AiAccess } from '../AiChats';
import { AskAiIcon } from '../AskAiIcon';

/** Leads to what can answer: the user's own AI provider, or agents that users bring along. */
export function NobodyAnswers({ access }: { access: AiAccess }) {
  const { isSupported, openSetupDialog } = useContext(LiveMcpServerContext);
  const canConnect = access === 'not connected';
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
        {canConnect
          ? t('Connect your own AI provider, and the assistant will edit the game with you.')
          : t('There is no assistant here.')}
      </Text>
      {canConnect && <RaisedButton primary label={t('Connect your AI')} onClick={() => void connectAi()} />}
      {isSupported && <FlatButton label={t('Connect an AI agent')} onClick={openSetupDialog} />}
    </div>
  );
}
