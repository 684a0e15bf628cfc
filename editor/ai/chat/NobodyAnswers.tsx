import { toggleCreatorPanel } from '@editor/commands/creatorPanel';
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { i18n, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useContext } from 'react';
import { AskAiIcon } from '../AskAiIcon';

const texts = {
  nobody: msg('There is no assistant here.'),
  'not connected': msg('Connect your own AI provider, and the assistant will edit the game with you.'),
  'connection lost': msg(
    'Your AI is no longer connected. API keys that are not remembered are only kept until the program closes. Connect it again, and your chats go on.',
  ),
};

/** Leads to what can answer: the user's own AI provider, or agents that users bring along. */
export function NobodyAnswers({ access }: { access: keyof typeof texts }) {
  const { isSupported, openSetupDialog } = useContext(LiveMcpServerContext);
  const canConnect = access !== 'nobody';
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
        {i18n._(texts[access])}
      </Text>
      {canConnect && (
        <RaisedButton primary label={t('Connect your AI')} onClick={() => toggleCreatorPanel()} />
      )}
      {isSupported && <FlatButton label={t('Connect an AI agent')} onClick={openSetupDialog} />}
    </div>
  );
}
