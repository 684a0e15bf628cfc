/** An error of an extension's code, with its count. */
export interface ExtensionError {
  /** The same for the same error. */
  key: string;
  extensionName: string | null;
  phase: string;
  type: string | null;
  message: string;
  stack: string;
  count: number;
}

/** Generated functions carry the mangled name of their extension. */
const generatedName = /evtsExt__(.+?)__/;
const readName = (stack: string): string | null =>
  generatedName.exec(stack)?.[1]?.replaceAll('_95', '_') ?? null;

/** Counts the errors of the objects in the scene, so that each is reported with its count. */
export function makeFailureReporter(report: (error: ExtensionError) => void) {
  const errors = new Map<string, ExtensionError>();
  return (phase: string, error: unknown): void => {
    const { message, stack = '', name } = error instanceof Error ? error : new Error(String(error));
    const key = `${phase}: ${message}`;
    const extensionName = readName(stack);
    const known = errors.get(key) ?? { key, extensionName, phase, type: name, message, stack, count: 0 };
    known.count++;
    errors.set(key, known);
    // An error that repeats each frame is reported with backoff.
    if (Number.isInteger(Math.log2(known.count))) report(known);
  };
}
