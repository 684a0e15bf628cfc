import { t } from '@foundation/i18n';
import { Children, type ReactNode } from 'react';
import { EmptyMessage } from '../status/EmptyMessage';
import { ErrorBoundary } from './ErrorBoundary';

const Fallback = () => <EmptyMessage>{t('This could not be loaded.')}</EmptyMessage>;

/** For what a service has sent, which may hold anything: a quiet line takes its place when it can't be rendered. */
export const RecordBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary scope="record" fallback={<Fallback />}>
    {children}
  </ErrorBoundary>
);

/** Keeps each child apart, so that a faulty one leaves the others usable. */
export const Records = ({ children }: { children: ReactNode }) =>
  Children.map(children, (child) => child && <RecordBoundary>{child}</RecordBoundary>);
