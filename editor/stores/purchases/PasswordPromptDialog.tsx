import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { useState } from 'react';

/** Asks for the password of a store that isn't open to everybody yet. It is never kept. */
export function PasswordPromptDialog({ onAnswer }: { onAnswer(password: string | null): void }) {
  const [password, setPassword] = useState('');
  const apply = () => onAnswer(password);
  return (
    <Dialog
      open
      id="store-password-dialog"
      title={t('Store password')}
      maxWidth="sm"
      onRequestClose={() => onAnswer(null)}
      onApply={apply}
      actions={[
        <FlatButton key="close" label={t('Close')} onClick={() => onAnswer(null)} />,
        <RaisedButton key="continue" primary label={t('Continue')} onClick={apply} />,
      ]}
    >
      <Form name="store-password" onSubmit={apply}>
        <TextField
          fullWidth
          autoFocus="desktop"
          type="password"
          floatingLabelText={t('Password')}
          value={password}
          onChange={(_event, text) => setPassword(text)}
        />
      </Form>
    </Dialog>
  );
}
