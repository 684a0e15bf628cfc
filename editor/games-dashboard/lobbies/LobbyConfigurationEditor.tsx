/*
 * Loads the lobby settings of a game and lets the user edit and save them. The outer component
 * handles loading, errors and retries, and renders the form only for a loaded configuration. The
 * form keeps two copies, the last one the service confirmed and the one being edited, and offers
 * to save while they differ. Each change of the maximum goes through a helper that keeps the
 * minimum within it.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Game } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import { type LobbyConfiguration, playApi } from '@editor/services/play';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { CircularProgress } from '@ui/status/CircularProgress';
import { LoadedContent } from '@ui/status/LoadedContent';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { Text } from '@ui/text/Text';
import { useCallback, useState } from 'react';
import { changeMaxPlayers, getNumbers, isSameConfiguration } from './lobbyConfiguration';

/** Until the limits of the account are known. */
const usualMostPlayers = 4;

/** How the lobbies fill in which players of the game meet. */
export function LobbyConfigurationEditor({ game: { id: gameId } }: { game: Game }) {
  const session = useAuthenticatedUser((user) => user.session);
  // Depends on the game and the session, so signing in with another account loads again. Without a
  // session no request is made and the result is the empty session itself.
  const { value, error, retry } = useLoaded(
    async () => session && playApi('GET /game/:id/lobby-configuration', { path: { id: gameId }, session }),
    [gameId, session],
  );
  return (
    <LoadedContent
      value={value}
      error={error}
      errorText={t(
        "An error happened when retrieving the game's configuration. Please check your internet connection or try again later.",
      )}
      onRetry={retry}
    >
      {(configuration) => (
        <LobbyConfigurationForm gameId={gameId} session={session!} loaded={configuration} />
      )}
    </LoadedContent>
  );
}

interface LobbyConfigurationFormProps {
  gameId: string;
  session: Session;
  loaded: LobbyConfiguration;
}

function LobbyConfigurationForm({ gameId, session, loaded }: LobbyConfigurationFormProps) {
  // The limit of the account decides how far the list of maximums goes. It may arrive after the
  // form is shown, and the list then grows or shrinks from the usual 4.
  const mostPlayers =
    useAuthenticatedUser(({ limits }) => limits?.capabilities.multiplayer.maxPlayersPerLobby) ??
    usualMostPlayers;
  // Both copies take the loaded value only on the first render, so a later change of that prop
  // neither overwrites edits nor updates the form.
  const [saved, setSaved] = useState(loaded);
  const [edited, setEdited] = useState(loaded);
  const [isSaving, setSaving] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const hideMessage = useCallback(() => setMessage(null), []);

  const save = async () => {
    setSaving(true);
    try {
      // This is the configuration as it was when the user clicked Save. Just the three editable
      // fields are sent, so any others of the loaded object stay out of the request.
      const { minPlayers, maxPlayers, canJoinAfterStart } = edited;
      const configuration = await playApi('PATCH /game/:id/lobby-configuration', {
        path: { id: gameId },
        body: { minPlayers, maxPlayers, canJoinAfterStart },
        session,
      });
      // The answer of the service counts as saved, not what was sent. If the user changed
      // something during the request, the edits are kept and compared with this answer, so Save
      // becomes available again for them.
      setSaved(configuration);
      // Unless the user has gone on meanwhile.
      setEdited((latest) => (latest === edited ? configuration : latest));
      setMessage(t('Game configuration has been saved'));
    } catch (error) {
      // Neither copy has changed at this point, so the user's choices stay in the form and can be
      // saved again.
      console.error('An error occurred while updating lobby configuration: ', error);
      setMessage(t('❌ Game configuration could not be saved, please try again later.'));
    }
    // Reached after success and failure alike, since the catch above doesn't rethrow.
    setSaving(false);
  };

  // The minimum offers 1 up to the chosen maximum, so it can't exceed it. Lowering the maximum
  // lowers the minimum too: from 4 and 4, choosing a maximum of 2 makes both 2, and the first list
  // then holds just 1 and 2.
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 16, maxWidth: 600 }}>
      <Text size="block-title" noMargin>
        {t('Lobby configuration')}
      </Text>
      <SelectField
        fullWidth
        floatingLabelText={t('Minimum number of players to start the lobby')}
        value={edited.minPlayers}
        onChange={(_event, _index, value) => setEdited({ ...edited, minPlayers: Number(value) })}
      >
        {renderNumbers(getNumbers(1, edited.maxPlayers))}
      </SelectField>
      <SelectField
        fullWidth
        floatingLabelText={t('Maximum number of players per lobby')}
        value={edited.maxPlayers}
        onChange={(_event, _index, value) => setEdited(changeMaxPlayers(edited, Number(value), mostPlayers))}
      >
        {renderNumbers(getNumbers(2, mostPlayers))}
      </SelectField>
      <Checkbox
        label={t('Allow players to join after the game has started')}
        checked={edited.canJoinAfterStart}
        onCheck={(_event, canJoinAfterStart) => setEdited({ ...edited, canJoinAfterStart })}
      />
      <div style={{ display: 'flex', justifyContent: 'flex-end' }}>
        <RaisedButton
          primary
          label={t('Save')}
          icon={isSaving && <CircularProgress size={16} />}
          disabled={isSaving || isSameConfiguration(edited, saved)}
          onClick={save}
        />
      </div>
      <MessageSnackbar visible={message !== null} message={message} hide={hideMessage} />
    </div>
  );
}

/**
 * Defined below its use, which works because it is called only while rendering, after the module
 * has been evaluated. An empty range gives no options.
 */
const renderNumbers = (numbers: readonly number[]) =>
  numbers.map((number) => (
    <SelectOption key={number} value={number} label={String(number)} shouldNotTranslate />
  ));
