/** An error of an extension's code, as often as it happened. */
export interface ExtensionError {
  /** The same for the same mistake. */
  key: string;
  extensionName: string | null;
  phase: string;
  type: string | null;
  message: string;
  stack: string;
  count: number;
}

/** Generated functions carry the name of their extension. */
const generatedName = /evtsExt__(\w+?)__/;

/** Counts the errors that the objects on the scene make, so that each is told with its number. */
export function makeFailureReporter(report: (error: ExtensionError) => void) {
  const errors = new Map<string, ExtensionError>();
  return (phase: string, error: unknown): void => {
    const { message, stack = '', name } = error instanceof Error ? error : new Error(String(error));
    const key = `${phase}: ${message}`;
    const extensionName = generatedName.exec(stack)?.[1] ?? null;
    const known = errors.get(key) ?? { key, extensionName, phase, type: name, message, stack, count: 0 };
    known.count++;
    errors.set(key, known);
    // The same mistake in each frame is told ever more rarely.
    if (Number.isInteger(Math.log2(known.count))) report(known);
  };
}
