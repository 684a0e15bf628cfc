/*
 * Draws the state of a resource transfer that its parent runs: a progress bar, and a table of
 * failures once there are some. It keeps no state of its own, so everything follows from the
 * props. Failed files and an error of the whole transfer are merged into one list, and whether
 * that list is empty decides the text, the table and whether the dialog may be dismissed.
 * Retrying, ignoring or canceling is left to the parent's callbacks.
 */
import { t } from '@foundation/i18n';
import { getFailureText } from '@foundation/services/WebApiError';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import type { ResourceTransferResult } from './ResourceTransfers';

/**
 * A button is drawn exactly when its callback is given, whether or not there are errors. The
 * parent therefore has to pass the callbacks that suit the current state.
 */
interface ResourcesImportDialogProps {
  /** From 0 to 100. */
  progress: number;
  /**
   * Null counts as no failed files.
   */
  result: ResourceTransferResult | null;
  /** The error of the transfer as a whole. */
  genericError: Error | null;
  title?: string;
  /**
   * Shown only while there are no errors; the explanation of the errors takes its place.
   */
  message?: string;
  onRetry?: () => void;
  onAbandon?: () => void;
  onCancel?: () => void;
}

/** Shows the progress of a resource transfer, and lets the user decide about failed files. */
export function ResourcesImportDialog({
  progress,
  result,
  genericError,
  title = t('Importing project resources'),
  message,
  onRetry,
  onAbandon,
  onCancel,
}: ResourcesImportDialogProps) {
  // The error of the whole transfer belongs to no resource, so its row gets "-" as a name and
  // comes last. Two failed files and such an error give three rows.
  const failures = [
    ...(result?.erroredResources ?? []),
    ...(genericError ? [{ resourceName: '-', error: genericError }] : []),
  ];
  const hasErrors = failures.length > 0;

  // A progress of 0 shows the moving, indeterminate bar, so a transfer that hasn't advanced yet
  // doesn't look stuck. From the first value above 0 the bar shows the real share, and it stays
  // visible above the table of errors.
  return (
    <Dialog
      open
      title={title}
      maxWidth="sm"
      fullscreen="never-even-on-mobile"
      cannotBeDismissed={!hasErrors}
      actions={[
        onCancel && <FlatButton key="cancel" label={t('Cancel')} onClick={onCancel} />,
        onRetry && <FlatButton key="retry" label={t('Retry')} onClick={onRetry} />,
        onAbandon && (
          <DialogPrimaryButton key="abandon" primary label={t('Ignore and continue')} onClick={onAbandon} />
        ),
      ]}
    >
      <ColumnStack noMargin>
        {hasErrors ? (
          <Text>
            {t(
              'There were errors when importing resources for the project. You can retry (recommended) or continue despite the errors. In this case, the project might be missing some resources.',
            )}
          </Text>
        ) : (
          message && <Text>{message}</Text>
        )}
        <LinearProgress
          variant={progress > 0 ? 'determinate' : 'indeterminate'}
          value={progress}
          aria-label={title}
        />
        {hasErrors && (
          <Table size="small">
            <TableHead>
              <TableRow>
                <TableCell>{t('Resource name')}</TableCell>
                <TableCell>{t('Error')}</TableCell>
              </TableRow>
            </TableHead>
            <TableBody>
              {failures.map(({ resourceName, error }) => (
                <TableRow key={resourceName}>
                  <TableCell style={{ overflowWrap: 'anywhere' }}>{resourceName}</TableCell>
                  <TableCell style={{ overflowWrap: 'anywhere' }}>{getFailureText(error)}</TableCell>
                </TableRow>
              ))}
            </TableBody>
          </Table>
        )}
      </ColumnStack>
    </Dialog>
  );
}
