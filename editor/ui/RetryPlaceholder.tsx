import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { Column } from './Column';
import { ColumnStack } from './ColumnStack';
import { CenteredEmptyMessage } from './EmptyMessage';
import { RaisedButton } from './RaisedButton';
import { Row } from './Row';

/** Stands where something could not be loaded. */
export const RetryPlaceholder = ({ onRetry, children }: { onRetry?: () => void; children: ReactNode }) => (
  <Column alignItems="center" justifyContent="center" expand>
    <Row>
      <ColumnStack alignItems="center" noMargin>
        <CenteredEmptyMessage>{children}</CenteredEmptyMessage>
        {onRetry && <RaisedButton label={t('Retry')} primary onClick={onRetry} />}
      </ColumnStack>
    </Row>
  </Column>
);
