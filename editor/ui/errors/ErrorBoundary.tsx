/*
 * Catches what its children throw while rendering and shows a replacement: either the given
 * `fallback` or a full error panel. React first calls `getDerivedStateFromError`, which stores the
 * error with a new identifier, then `componentDidCatch`, which adds the component stack and
 * reports both. The identifier in the state is the one reported, so a user can quote it from the
 * panel. Only a boundary with a `fallback` tries again, when its children change.
 */
import { newUuid } from '@core/tables/uuid';
import { getAppVersion, getAppVersionWithHash } from '@foundation/version';
import { getArch, getPlatformName, getSystemVersion, getUserAgent } from '@foundation/window/platform';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ErrorBoundaryFallback, type ErrorBoundaryFallbackProps } from './ErrorBoundaryFallback';
import { errorReporter } from './errorReporter';

interface BoundaryProps {
  /** The short name of the area in reports: "scene-editor". */
  scope: string;
  children: ReactNode;
}

interface AreaProps extends BoundaryProps {
  /** The name of the area, as the user reads it. */
  componentTitle: ReactNode;
  onClose?: () => void;
  showOnTop?: boolean;
}

interface DetailProps extends BoundaryProps {
  /** Takes the place of children that fail, until there are new ones. */
  fallback: ReactNode;
}

/**
 * The presence of the `fallback` key tells the two apart, even if its value is undefined.
 */
type ErrorBoundaryProps = AreaProps | DetailProps;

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
  /** New children may have the same fault. */
  private reportedMessage: string | null = null;

  /**
   * Anything can be thrown: `throw 'x'` becomes an `Error` with the message "x", so that the code
   * after it can rely on its fields.
   */
  static getDerivedStateFromError(thrown: unknown) {
    const error = thrown instanceof Error ? thrown : new Error(String(thrown));
    return { caught: { error, uniqueErrorId: newUuid() } };
  }

  override componentDidCatch(_thrown: unknown, { componentStack }: ErrorInfo) {
    const { caught } = this.state;
    // Only the latest message is remembered: failures A, A, B, A give three reports. It starts as
    // null, so that an empty message is reported too.
    if (!caught || caught.error.message === this.reportedMessage) return;
    this.reportedMessage = caught.error.message;
    const withStack = { ...caught, componentStack };
    this.setState({ caught: withStack });
    console.error(`Error ${caught.uniqueErrorId} caught by Boundary:`, caught.error, componentStack);
    // `describe` is inside as well, so a failure to gather the details does no more harm than one
    // to send them.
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

  override componentDidUpdate(previous: ErrorBoundaryProps, { caught }: { caught: CaughtError | null }) {
    // These children haven't failed, but those before them.
    const isOutdated = caught && this.state.caught && previous.children !== this.props.children;
    // The previous state must hold an error too. Otherwise new children that fail at once would be
    // cleared in the very update that caught them, and tried again.
    if ('fallback' in this.props && isOutdated) this.setState({ caught: null });
  }

  override render() {
    const { caught } = this.state;
    if (!caught) return this.props.children;
    if ('fallback' in this.props) return this.props.fallback;
    const { componentTitle, onClose, showOnTop } = this.props;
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
