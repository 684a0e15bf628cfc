import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { RaisedButton } from '../buttons/RaisedButton';
import { Column } from '../layout/Column';
import { ColumnStack } from '../layout/ColumnStack';
import { Row } from '../layout/Row';
import { CenteredEmptyMessage } from './EmptyMessage';

/** Shown in place of content that failed to load. */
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
