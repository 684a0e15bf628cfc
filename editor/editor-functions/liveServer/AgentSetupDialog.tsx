/*
 * Shows the dialog that lets agents connect to the editor and gives the setup to paste into them.
 * The state of the server comes from `LiveMcpServerContext`, and the toggle asks that context for
 * changes without keeping a copy. `ClientSetup` is mounted only while the server is enabled and
 * has a URL, so the chosen agent and the copied mark are forgotten when it is turned off. The
 * setup text is derived from the URL and token at each render, so it follows a new token.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { i18n, msg, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { Toggle } from '@ui/fields/Toggle';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { getMcpClientSetups } from './getMcpClientSetups';
import { LiveMcpServerContext, listAgentNames } from './LiveMcpServerContext';

/**
 * A long setup scrolls inside its 220 pixels, and `flexShrink` keeps the column from squeezing it
 * further. `anywhere` lets long unbroken texts such as a key wrap. `userSelect` allows selecting
 * by hand, which still works if the copy button fails.
 */
const Snippet = styled('pre')({
  flexShrink: 0,
  margin: 0,
  padding: 12,
  maxHeight: 220,
  overflowY: 'auto',
  borderRadius: 8,
  backgroundColor: 'var(--theme-surface-window-background-color)',
  fontSize: 12,
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
  userSelect: 'text',
});

export function AgentSetupDialog({ onClose }: { onClose(): void }) {
  // `status` can be missing: the toggle is then off and disabled, so it can't be used before the
  // real state is known. An error is only shown while the server is enabled.
  const { status, setEnabled } = useContext(LiveMcpServerContext);
  return (
    <Dialog
      open
      title={t('Connect an AI agent')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/interface/ai/mcp" />]}
    >
      <ColumnStack noMargin>
        <NoticeMessage kind="warning">
          {t(
            'This is an experimental feature: it may change, and some tools may not work as expected with every agent.',
          )}
        </NoticeMessage>
        <Text>
          {t(
            'AI agents like Claude Code, Cursor or Codex can connect to Varnoth (with the "MCP" protocol) to explore and edit the project opened in this window, with the same tools as the Varnoth AI. Their changes appear live in the editor.',
          )}
        </Text>
        <Toggle
          label={t('Let AI agents connect to the editor (on this computer)')}
          toggled={!!status?.enabled}
          disabled={!status}
          style={{ marginRight: 0 }}
          onToggle={(_event, isEnabled) => setEnabled(isEnabled)}
        />
        {status?.enabled && status.error && (
          <NoticeMessage kind="error">
            {t('The server could not start: {0}', { 0: status.error })}
          </NoticeMessage>
        )}
        {status?.enabled && status.url && <ClientSetup url={status.url} token={status.token} />}
      </ColumnStack>
    </Dialog>
  );
}

/**
 * Receives the URL and token as props, and takes from the context only what acts on the connection
 * or lists the agents.
 */
function ClientSetup(access: { url: string; token: string }) {
  const { resetToken, connectedAgents } = useContext(LiveMcpServerContext);
  const { showConfirmation } = useAlertDialogs();
  // Must be the `clientId` of one of the setups: the lookup below assumes a match, and taking the
  // fields of a missing one would throw at the first render.
  const [clientId, setClientId] = useState('claude-code');
  // Holds the copied text rather than a yes or no. The button says "Copied" only while the text
  // shown equals it, so choosing another agent or resetting the key brings the normal label back
  // without any cleanup. Returning to the copied setup shows "Copied" again.
  const [copiedText, setCopiedText] = useState('');
  const setups = getMcpClientSetups(access);
  // `instruction` is a message still to be translated, which `i18n._` does when rendering, while
  // `text` is shown and copied as it is.
  const { kind, instruction, text } = setups.find((setup) => setup.clientId === clientId)!;

  // Cancelling leaves the key as it was. After a reset nothing is updated here: the new token
  // comes back through the props and changes the snippet.
  const askToReset = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Reset the access key?'),
      message: msg(
        "The AI agents set up with the current key won't be able to connect anymore: they will have to be set up again with the new one.",
      ),
      confirmButtonLabel: msg('Reset'),
    });
    if (isConfirmed) resetToken();
  };
  // Uses the text of the render that was clicked, so an agent chosen while the copy is running
  // isn't marked as copied. A failure is logged and the label stays, as nothing reached the
  // clipboard.
  const copy = () =>
    copyTextToSystemClipboard(text).then(
      () => setCopiedText(text),
      (error) => console.error('[MCP] Unable to copy the setup:', error),
    );
  // Every kind other than "command" is presented as a configuration.
  const copyLabel = kind === 'command' ? t('Copy the command') : t('Copy the configuration');

  return (
    <ColumnStack noMargin>
      <SelectField
        fullWidth
        floatingLabelText={t('AI agent')}
        value={clientId}
        onChange={(_event, _index, value) => setClientId(value)}
      >
        {setups.map((setup) => (
          <SelectOption key={setup.clientId} value={setup.clientId} label={setup.name} shouldNotTranslate />
        ))}
      </SelectField>
      <Text noMargin>{i18n._(instruction)}</Text>
      <Snippet>{text}</Snippet>
      <ResponsiveRowStack noMargin noColumnMargin justifyContent="space-between">
        <FlatButton label={t('Reset the access key')} onClick={askToReset} />
        <RaisedButton primary label={copiedText === text ? t('Copied') : copyLabel} onClick={copy} />
      </ResponsiveRowStack>
      <NoticeMessage kind="info">
        {t(
          "The access key in this configuration lets any program of this computer edit your projects: don't share it. An agent works on the Varnoth window focused when it connects.",
        )}
      </NoticeMessage>
      {connectedAgents.length > 0 && (
        <Text noMargin>{t('Connected to this window: {0}', { 0: listAgentNames(connectedAgents) })}</Text>
      )}
    </ColumnStack>
  );
}
