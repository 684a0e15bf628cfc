import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';

/** In a widget whose data isn't there. The dashboard offers to load what has failed again. */
export const PendingContent = ({ hasFailed }: { hasFailed: boolean }) =>
  hasFailed ? (
    <CenteredEmptyMessage>{t('This could not be loaded.')}</CenteredEmptyMessage>
  ) : (
    <LoadingPlaceholder />
  );
