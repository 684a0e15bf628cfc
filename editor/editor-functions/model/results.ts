/** The forms that tools answer in. */
import { extractWebApiError, getFailureText } from '@foundation/services/WebApiError';
import type { EditorFunctionResult } from './EditorFunction';

export type Failure = { success: false; message: string };

/** Unless its message says otherwise, a failed call has changed nothing. */
export const failure = (message: string): Failure => ({ success: false, message });

/** Ends the call with a failure, from any depth. */
export function refuse(message: string): never {
  throw new Error(message);
}

export const didResultModifyProject = (
  tool: { modifiesProject: boolean } | undefined,
  { success, meta }: EditorFunctionResult,
): boolean => meta?.didModifyProject ?? (success && !!tool?.modifiesProject);

/** Users can read it, too. Agents get the code with which a service refuses. */
export function getErrorMessage(error: unknown): string {
  const isDescribed = error instanceof Error && !extractWebApiError(error);
  const message = isDescribed ? getFailureText(error) : (error as { message?: string } | null)?.message;
  return message || 'Unknown error';
}

export const quoteNames = (names: readonly unknown[]): string =>
  names.length > 0 ? names.map((name) => `"${name}"`).join(', ') : 'none';

/** 22 for "v22"; 0 without a version. */
export const getToolsVersionNumber = (toolsVersion: string | null): number =>
  Number(/^v?(\d+)/.exec(toolsVersion ?? '')?.[1] ?? 0);

const withWarnings = (warnings: readonly string[]) =>
  warnings.length > 0 ? { warnings: warnings.join('\n') } : {};

/** Callers of older versions don't know `nothingChanged`, and get a failure. */
export const unchangedCall = (
  toolsVersion: string | null,
  message: string,
  warnings: readonly string[] = [],
): EditorFunctionResult =>
  getToolsVersionNumber(toolsVersion) >= 22
    ? {
        success: true,
        message,
        nothingChanged: true,
        ...withWarnings(warnings),
        meta: { didModifyProject: false },
      }
    : { ...failure(message), ...withWarnings(warnings) };

/** For tools that apply a list of items: a change line for each thing done, a warning line for each item skipped. */
export function changesAndWarnings(
  changes: readonly string[],
  warnings: readonly string[],
  toolsVersion: string | null,
): EditorFunctionResult {
  const hasWarnings = warnings.length > 0;
  if (changes.length === 0)
    return unchangedCall(
      toolsVersion,
      hasWarnings
        ? 'Nothing changed: everything that was requested was refused. See warnings.'
        : 'Nothing changed: the requested values are already the current ones, or nothing was requested.',
      warnings,
    );
  const message = [hasWarnings ? 'Done with warnings.' : 'Done.', ...changes].join('\n');
  return { success: true, message, ...withWarnings(warnings) };
}
