import type { Session } from '@editor/services/makeServiceClient';
import { projectApi } from '@editor/services/project';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { emailPattern } from '@foundation/text/emailPattern';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { useState } from 'react';
import { getAccessLevelLabel } from './getAccessLevelLabel';

/** By the code of the refusal, without its beginning, or by the status. */
const addingErrors: Record<string, MessageDescriptor> = {
  'user-already-added': msg('This user is already a collaborator.'),
  'user-is-owner': msg('You cannot add yourself as a collaborator.'),
  'too-many-guest-collaborators-on-project': msg(
    'This project has as many guest collaborators as your account allows. Remove one to add another.',
  ),
  403: msg("You don't have permissions to add collaborators."),
  404: msg('No Varnoth user with this email can be found.'),
};

function getAddCollaboratorErrorMessage(error: unknown): MessageDescriptor {
  const { status = 0, code } = extractWebApiError(error) ?? {};
  const reason = code?.replace('project-user-acl-creation/', '') ?? '';
  const keys = [reason, String(status)];
  const known = keys.find((key) => Object.hasOwn(addingErrors, key));
  return known
    ? addingErrors[known]!
    : msg('An unexpected error happened. Verify your internet connection or try again later.');
}

interface AddCollaboratorDialogProps {
  session: Session;
  cloudProjectId: string;
  /** Called after a failure, too: the service may have added somebody, though its answer got lost. */
  onTried(): void;
  onClose(): void;
}

export function AddCollaboratorDialog({
  session,
  cloudProjectId,
  onTried,
  onClose,
}: AddCollaboratorDialogProps) {
  const [email, setEmail] = useState('');
  const [level, setLevel] = useState<'reader' | 'writer'>('writer');
  const [error, setError] = useState<MessageDescriptor | null>(null);
  const [isBusy, setIsBusy] = useState(false);

  const checkEmail = (): string | null => {
    const trimmed = email.trim();
    setEmail(trimmed);
    if (!trimmed) return null;
    const isValid = emailPattern.test(trimmed);
    if (!isValid) setError(msg('Invalid email address.'));
    return isValid ? trimmed : null;
  };

  const add = async () => {
    const checked = checkEmail();
    if (isBusy || !checked) return;
    setIsBusy(true);
    try {
      await projectApi('POST /project-user-acl', {
        body: {
          projectId: cloudProjectId,
          userId: session.userId,
          feature: 'collaboration',
          level,
          email: checked,
        },
        session,
      });
      onClose();
    } catch (error) {
      console.error('Unable to add collaborator:', error);
      setError(getAddCollaboratorErrorMessage(error));
      setIsBusy(false);
    }
    onTried();
  };

  return (
    <Dialog
      open
      title={t('Add a collaborator')}
      maxWidth="xs"
      cannotBeDismissed={isBusy}
      onRequestClose={onClose}
      onApply={() => add()}
      actions={[
        <FlatButton key="back" label={t('Back')} disabled={isBusy} onClick={onClose} />,
        <InlineLoader key="add" isLoading={isBusy}>
          <DialogPrimaryButton primary label={t('Add')} disabled={isBusy} onClick={() => add()} />
        </InlineLoader>,
      ]}
    >
      <Form name="addCollaborator" onSubmit={() => void add()}>
        <ColumnStack noMargin>
          <TextField
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Email')}
            type="email"
            value={email}
            onChange={(_event, text) => {
              setEmail(text);
              setError(null);
            }}
            onBlur={checkEmail}
            errorText={error && i18n._(error)}
            disabled={isBusy}
          />
          <SelectField
            fullWidth
            floatingLabelText={t('Choose a role')}
            value={level}
            onChange={(_event, _index, value) => setLevel(value === 'reader' ? 'reader' : 'writer')}
            disabled={isBusy}
          >
            {(['reader', 'writer'] as const).map((value) => (
              <SelectOption key={value} value={value} label={getAccessLevelLabel(value)} />
            ))}
          </SelectField>
        </ColumnStack>
      </Form>
    </Dialog>
  );
}
