import type { ReactNode } from 'react';
import { RecordBoundary } from '../errors/RecordBoundary';
import { LoadingPlaceholder } from './LoadingPlaceholder';
import { RetryPlaceholder } from './RetryPlaceholder';

interface LoadedContentProps<Value> {
  /** Null until it has loaded. */
  value: Value | null | undefined;
  error: unknown;
  /** What to say when there is nothing to show but the error. */
  errorText: ReactNode;
  /** Without it, the user can't try again. */
  onRetry?: () => void;
  /** In place of an empty list. */
  empty?: ReactNode;
  /** In place of the spinner. */
  loading?: ReactNode;
  children: (value: Value) => ReactNode;
}

/** Content that comes from a service. What was loaded before stays when a later request fails. */
export function LoadedContent<Value>(props: LoadedContentProps<Value>) {
  const { value, empty } = props;
  if (value === null || value === undefined)
    return props.error ? (
      <RetryPlaceholder onRetry={props.onRetry}>{props.errorText}</RetryPlaceholder>
    ) : (
      (props.loading ?? <LoadingPlaceholder />)
    );
  if (empty !== undefined && Array.isArray(value) && value.length === 0) return empty;
  return (
    <RecordBoundary>
      <Content value={value}>{props.children}</Content>
    </RecordBoundary>
  );
}

/** Rendered inside of the boundary, and so is what it makes of the value. */
const Content = <Value,>({
  value,
  children,
}: Pick<LoadedContentProps<Value>, 'children'> & { value: Value }) => children(value);
