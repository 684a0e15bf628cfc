import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/ColumnStack';
import { Dialog, DialogPrimaryButton } from '@ui/Dialog';
import { FlatButton } from '@ui/FlatButton';
import { LinearProgress } from '@ui/LinearProgress';
import { Text } from '@ui/Text';
import type { ReactNode } from 'react';
import type { ResourceTransferResult } from './ResourceTransfers';

interface ResourcesImportDialogProps {
  /** From 0 to 100. */
  progress: number;
  result: ResourceTransferResult | null;
  /** Why the import failed as a whole. */
  genericError: Error | null;
  onRetry?: () => void;
  onAbandon?: () => void;
  onCancel?: () => void;
  title?: ReactNode;
  message?: ReactNode;
}

const cellStyle = { padding: 4, textAlign: 'left', verticalAlign: 'top', wordBreak: 'break-word' } as const;

/** Shows how far resources are on their way, and those that didn't arrive. */
export function ResourcesImportDialog(props: ResourcesImportDialogProps) {
  const { progress, result, genericError, onRetry, onAbandon, onCancel } = props;
  const errors = [
    ...(result?.erroredResources ?? []),
    ...(genericError ? [{ resourceName: '-', error: genericError }] : []),
  ];
  const hasErrors = errors.length > 0;
  return (
    <Dialog
      open
      title={props.title ?? t('Importing project resources')}
      fullscreen="never-even-on-mobile"
      maxWidth="sm"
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
        <Text>
          {hasErrors
            ? t(
                'There were errors when importing resources for the project. You can retry (recommended) or continue despite the errors. In this case, the project might be missing some resources.',
              )
            : props.message}
        </Text>
        <LinearProgress
          variant={progress > 0 ? 'determinate' : 'indeterminate'}
          value={progress > 0 ? progress : undefined}
        />
        {hasErrors && (
          <table>
            <thead>
              <tr>
                <th style={cellStyle}>{t('Resource name')}</th>
                <th style={cellStyle}>{t('Error')}</th>
              </tr>
            </thead>
            <tbody>
              {errors.map(({ resourceName, error }) => (
                <tr key={resourceName}>
                  <td style={cellStyle}>{resourceName}</td>
                  <td style={cellStyle}>{String(error)}</td>
                </tr>
              ))}
            </tbody>
          </table>
        )}
      </ColumnStack>
    </Dialog>
  );
}
