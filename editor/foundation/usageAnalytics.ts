/**
 * Where usage and errors are reported. No service is connected: what would be sent stays here, and screens call this
 * without knowing the difference.
 */
export interface ErrorReport {
  message: string;
  kind: 'error';
  rawError?: unknown;
  errorId: string;
}

export interface UsageAnalytics {
  start(): void;
  coreLibraryLoaded(): void;
  reportError(report: ErrorReport): void;
}

export const usageAnalytics: UsageAnalytics = {
  start() {},
  coreLibraryLoaded() {},
  reportError() {},
};
