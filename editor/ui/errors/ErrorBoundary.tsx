import { makeUuid } from '@foundation/services/userUuid';
import { getAppVersion, getAppVersionWithHash } from '@foundation/version';
import { getArch, getPlatformName, getSystemVersion, getUserAgent } from '@foundation/window/platform';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ErrorBoundaryFallback, type ErrorBoundaryFallbackProps } from './ErrorBoundaryFallback';
import { errorReporter } from './errorReporter';

interface ErrorBoundaryProps {
  /** The name of the area, as the user reads it. */
  componentTitle: ReactNode;
  /** Its short name in reports: "scene-editor". */
  scope: string;
  children: ReactNode;
  onClose?: () => void;
  showOnTop?: boolean;
}

type CaughtError = Pick<ErrorBoundaryFallbackProps, 'error' | 'componentStack' | 'uniqueErrorId'>;

const describe = ({ error, componentStack, uniqueErrorId }: CaughtError) => ({
  error,
  uniqueErrorId,
  errorMessage: error.message || '',
  errorStack: error.stack || '',
  errorName: error.name || '',
  useAfterFreeContext: error.useAfterFreeContext,
  IDEVersion: getAppVersion(),
  IDEVersionWithHash: getAppVersionWithHash(),
  arch: getArch(),
  platformName: getPlatformName(),
  systemVersion: getSystemVersion(),
  userAgent: getUserAgent(),
  componentStack,
});

/** Confines a render error to its area: the rest of the editor keeps working. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { caught: CaughtError | null }> {
  override state: { caught: CaughtError | null } = { caught: null };

  static getDerivedStateFromError(thrown: unknown) {
    const error = thrown instanceof Error ? thrown : new Error(String(thrown));
    return { caught: { error, uniqueErrorId: makeUuid() } };
  }

  override componentDidCatch(_thrown: unknown, { componentStack }: ErrorInfo) {
    const { caught } = this.state;
    if (!caught) return;
    const withStack = { ...caught, componentStack };
    this.setState({ caught: withStack });
    console.error(`Error ${caught.uniqueErrorId} caught by Boundary:`, caught.error, componentStack);
    try {
      const type = `error-boundary_${this.props.scope}`;
      errorReporter.report(
        'Error caught by error boundary',
        type,
        describe(withStack),
        'error-boundary-error',
      );
    } catch (failure) {
      console.warn('The error could not be reported:', failure);
    }
  }

  override render() {
    const { componentTitle, onClose, showOnTop, children } = this.props;
    const { caught } = this.state;
    if (!caught) return children;
    return (
      <ErrorBoundaryFallback
        {...caught}
        componentTitle={componentTitle}
        onClose={onClose}
        showOnTop={showOnTop}
      />
    );
  }
}
