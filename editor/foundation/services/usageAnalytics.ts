/** The usage analytics client. No service is connected, so events are never sent. */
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
