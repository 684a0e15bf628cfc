/**
 * Errors that a game survives go to the console, and from there to the editor of a preview. The same message is logged
 * once, so that an error in each frame doesn't bury the others.
 */
const reported = new Set<string>();

export function reportError(message: string, error?: unknown): void {
  if (reported.has(message)) return;
  reported.add(message);
  if (error === undefined) console.error(message);
  else console.error(message, error);
}

/** An error in a game's code must not end the game: it is reported, and the game continues. */
export function guard<T>(what: string, run: () => T): T | undefined {
  try {
    return run();
  } catch (error) {
    reportFailure(what, error);
    return undefined;
  }
}
export function reportFailure(what: string, error: unknown): void {
  failureListener?.(what, error);
  reportError(`${what}: ${error instanceof Error ? error.message : error}`, error);
}
/** Called for each failure, including those that were reported before. */
export function setFailureListener(listener: typeof failureListener): void {
  failureListener = listener;
}
let failureListener: ((what: string, error: unknown) => void) | null = null;

/** After a hot reload, old errors are reported again. */
export function forgetReportedErrors(): void {
  reported.clear();
}
