/**
 * The client of the usage-analytics service. None is connected: what would be sent stays here, and nobody who calls it
 * knows the difference.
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
  reportUsage(event: string, details?: object): void;
}

export const usageAnalytics: UsageAnalytics = {
  start() {},
  coreLibraryLoaded() {},
  reportError() {},
  reportUsage() {},
};
