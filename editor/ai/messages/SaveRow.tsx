import { t } from '@foundation/i18n';
import { ValidIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';

interface SaveRowProps {
  isSaving: boolean;
  isRestoring: boolean;
  disabled: boolean;
  /** Null when the project is as it was saved here. */
  onRestore: (() => void) | null;
  /** Only in a chat that was continued from here. */
  onViewOriginalChat: (() => void) | null;
}

/** Marks where the project was saved, and leads back there. */
export const SaveRow = ({ isSaving, isRestoring, disabled, onRestore, onViewOriginalChat }: SaveRowProps) => (
  <Text noMargin size="body-small" color="secondary">
    {isSaving || isRestoring ? (
      <>
        <CircularProgress size={12} /> {isRestoring ? t('Restoring...') : t('Saving...')}
      </>
    ) : (
      <>
        <ValidIcon style={{ fontSize: 14, verticalAlign: 'text-bottom' }} /> {t('Project saved')}{' '}
        {onRestore && (
          <Link href="#" disabled={disabled} onClick={onRestore}>
            {t('Restore version')}
          </Link>
        )}
      </>
    )}
    {onViewOriginalChat && !isRestoring && (
      <>
        <br />
        {t('Restored')} ↳{' '}
        <Link href="#" disabled={disabled} onClick={onViewOriginalChat}>
          {t('View original chat')}
        </Link>
      </>
    )}
  </Text>
);
