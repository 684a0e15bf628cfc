/*
 * Shows the emails and passwords of accounts that were just created, and copies the same rows as
 * CSV. It keeps no copy of its own: the parent holds the students and decides in `onClose` what
 * becomes of them.
 */
import { useCopied } from '@foundation/hooks/useCopied';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Table } from '@ui/lists/Table';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import type { NewStudent } from '../ManagedTeam';
import { toCsv } from '../teamMembers';

interface NewStudentsDialogProps {
  /**
   * A password may be missing. The table then says so, while the CSV gets an empty cell, so that
   * its rows keep two columns.
   */
  students: NewStudent[];
  onClose: () => void;
}

/** Shows what new students log in with. It is the only time, so that neither Escape nor a click outside closes it. */
export function NewStudentsDialog({ students, onClose }: NewStudentsDialogProps) {
  const { isCopied, copy } = useCopied();
  // Used twice, as the head of the table and as the first row of the CSV. In English, a student
  // `ann@class` with the password `x1` is copied as the line `Email,Password` followed by
  // `ann@class,x1`.
  const titles = [t('Email'), t('Password')];
  return (
    <Dialog
      open
      title={t('Passwords of the new students')}
      maxWidth="sm"
      cannotBeDismissed
      onRequestClose={onClose}
      actions={[
        <FlatButton key="close" label={t('Close')} onClick={onClose} />,
        <DialogPrimaryButton
          key="copy"
          primary
          label={isCopied ? t('Copied') : t('Copy to CSV')}
          onClick={() =>
            copy(toCsv([titles, ...students.map(({ email, password }) => [email, password ?? ''])]))
          }
        />,
      ]}
    >
      <ColumnStack noMargin>
        <NoticeMessage kind="warning">
          {t(
            'Copy the passwords now and hand them out to your students. They are not stored, and will not be shown again.',
          )}
        </NoticeMessage>
        <Table
          columns={titles}
          columnWidths={['65%']}
          rows={students.map(({ email, password }) => [
            email,
            password ? <code key="password">{password}</code> : t('Not set. Define one in the list.'),
          ])}
        />
      </ColumnStack>
    </Dialog>
  );
}
