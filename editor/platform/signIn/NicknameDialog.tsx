import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { isSessionEnded, type PlatformApiClient } from '../PlatformApiClient';
import { isValidNickname, shortenAddress } from '../platformNames';
import {
  endPlatformSession,
  isCurrentSession,
  type PlatformSession,
  setPlatformSession,
} from '../platformSession';

interface NicknameDialogProps {
  /** There is no way around it but to sign out. */
  required: boolean;
  api: PlatformApiClient;
  session: PlatformSession;
  onClose(): void;
  onSignOut(): void;
}

/** The name by which others know an account of the games platform. */
export function NicknameDialog({ required, api, session, onClose, onSignOut }: NicknameDialogProps) {
  const [text, setText] = useState(session.nickname ?? '');
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  const isValid = isValidNickname(text);

  const save = async () => {
    if (isBusy) return;
    if (!isValid) {
      setError(
        t(
          'Nickname must be 3 to 24 characters using letters, numbers, "_" or "-", starting and ending with a letter or number.',
        ),
      );
      return;
    }
    setIsBusy(true);
    setError('');
    try {
      const { nickname = null } = await api.setNickname(session.token, text.trim());
      if (isCurrentSession(session)) setPlatformSession({ ...session, nickname });
      onClose();
    } catch (failure) {
      if (isSessionEnded(failure)) {
        endPlatformSession(session);
        onClose();
      } else {
        const message = failure instanceof Error ? failure.message : '';
        setError(message || t('Could not save nickname. Please try again.'));
      }
    } finally {
      setIsBusy(false);
    }
  };

  const wallet = shortenAddress(session.wallet);
  return (
    <Dialog
      open
      id="nickname-dialog"
      maxWidth="sm"
      title={required ? t('Choose your nickname') : t('Change nickname')}
      cannotBeDismissed={required || isBusy}
      onRequestClose={onClose}
      onApply={() => save()}
      actions={[
        required ? (
          <FlatButton
            key="leave"
            id="nickname-sign-out"
            label={t('Sign out')}
            disabled={isBusy}
            onClick={onSignOut}
          />
        ) : (
          <FlatButton
            key="leave"
            id="nickname-cancel"
            label={t('Cancel')}
            disabled={isBusy}
            onClick={onClose}
          />
        ),
        <InlineLoader key="save" isLoading={isBusy}>
          <DialogPrimaryButton
            primary
            id="nickname-save"
            label={t('Save nickname')}
            disabled={isBusy || !isValid}
            onClick={() => save()}
          />
        </InlineLoader>,
      ]}
    >
      <ColumnStack noMargin>
        <Text noMargin>
          {required
            ? t(
                'Pick a unique nickname for your Kelvaro account ({0}). It is required to publish games or create a token.',
                { 0: wallet },
              )
            : t('Choose a new unique nickname for your Kelvaro account ({0}).', { 0: wallet })}
        </Text>
        <TextField
          id="nickname-input"
          fullWidth
          autoFocus="desktop"
          floatingLabelText={t('Nickname')}
          hintText={t('e.g. PixelMaker')}
          helperMarkdownText={t(
            '3–24 characters: letters, numbers, `_` or `-` (must start and end with a letter or number).',
          )}
          value={text}
          disabled={isBusy}
          onChange={(_, value) => {
            setText(value);
            setError('');
          }}
        />
        {error && (
          <NoticeMessage kind="error">
            <span id="nickname-error">{error}</span>
          </NoticeMessage>
        )}
      </ColumnStack>
    </Dialog>
  );
}
