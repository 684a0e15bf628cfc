/*
 * Asks for a number of student accounts and hands it to the caller, either as a bare panel or in a
 * dialog around it. The panel turns the typed text into a quantity and enables the button only if
 * the seats suffice. Creating the accounts and the isCreating flag belong to the caller; while the
 * flag is set, a spinner replaces the form and the dialog can't be closed.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { AddIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Surface } from '@ui/layout/Surface';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';

interface CreateStudentsProps {
  availableSeats: number;
  isCreating: boolean;
  onCreate: (quantity: number) => Promise<void>;
}

/** Asks how many accounts to create. */
export function CreateStudentAccountsPanel({ availableSeats, isCreating, onCreate }: CreateStudentsProps) {
  const { isMobile } = useWindowSize();
  // Proposes all free seats, read once on mount. If availableSeats changes later, the limit
  // follows but the typed text stays.
  const [text, setText] = useState(String(availableSeats));
  // Kept as text so that the field can be empty while typing. Only plain digits count, with spaces
  // around them allowed: " 12 " gives 12, while "", "-3", "1.5" and "1e2" give 0, which the range
  // check below refuses.
  const quantity = /^\s*\d+\s*$/.test(text) ? Number(text) : 0;
  // With 5 seats, 1 to 5 pass and 6 doesn't. With 0 seats nothing passes, so the button stays
  // disabled.
  const canCreate = quantity >= 1 && quantity <= availableSeats;
  return (
    <Surface background="dark" variant="outlined" style={{ padding: 16 }}>
      <Text size="block-title" noMargin>
        {t('How many students do you want to create?')}
      </Text>
      <Text color="secondary">{t('Seats left: {availableSeats}', { availableSeats })}</Text>
      {isCreating ? (
        <span style={{ display: 'flex', alignItems: 'center', gap: 8, opacity: 0.7 }}>
          <CircularProgress size={20} />
          <Text noMargin>{t('Generating your student’s accounts...')}</Text>
        </span>
      ) : (
        <span style={{ display: 'flex', alignItems: 'flex-start', gap: 8 }}>
          <TextField
            type="number"
            min={0}
            hintText={t('Number of students')}
            aria-label={t('Number of students')}
            value={text}
            onChange={(_, newText) => setText(newText)}
            errorText={!canCreate && t('Enter a number from 1 to {availableSeats}.', { availableSeats })}
          />
          <RaisedButton
            primary
            icon={<AddIcon fontSize="small" />}
            label={isMobile ? t('Create') : t('Create accounts')}
            disabled={!canCreate}
            onClick={() => onCreate(quantity)}
          />
        </span>
      )}
    </Surface>
  );
}

/**
 * The rest of the props go to the panel unchanged, except onCreate, which is set after the spread
 * so that the wrapped version wins.
 */
export function CreateStudentsDialog({ onClose, ...panel }: CreateStudentsProps & { onClose: () => void }) {
  return (
    <Dialog
      open
      title={t('Create students')}
      maxWidth="sm"
      cannotBeDismissed={panel.isCreating}
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} disabled={panel.isCreating} onClick={onClose} />]}
    >
      <ColumnStack noMargin>
        <NoticeMessage kind="info">
          {t(
            'Users will be created with an anonymous email. You can later define a full name, a username, or update the generated password if needed.',
          )}
        </NoticeMessage>
        <CreateStudentAccountsPanel
          {...panel}
          onCreate={async (quantity) => {
            // The dialog closes only when this resolves; a rejection skips onClose and leaves it
            // open.
            await panel.onCreate(quantity);
            onClose();
          }}
        />
      </ColumnStack>
    </Dialog>
  );
}
