/** Receives what error boundaries catch. None is connected: the console keeps the only record. */
export type ReportError = (
  message: string,
  type: string,
  details: Record<string, unknown>,
  kind: 'error-boundary-error',
) => void;

export const errorReporter: { report: ReportError } = { report() {} };
