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

/** Generated functions carry the name of their extension, with the numbers of signs that names of code can't have. */
const generatedName = /evtsExt__(\w+?)__/;
const readName = (stack: string): string | null =>
  generatedName.exec(stack)?.[1]?.replace(/_(\d+)/g, (_, sign) => String.fromCodePoint(Number(sign))) ?? null;

/** Counts the errors that the objects on the scene make, so that each is told with its number. */
export function makeFailureReporter(report: (error: ExtensionError) => void) {
  const errors = new Map<string, ExtensionError>();
  return (phase: string, error: unknown): void => {
    const { message, stack = '', name } = error instanceof Error ? error : new Error(String(error));
    const key = `${phase}: ${message}`;
    const extensionName = readName(stack);
    const known = errors.get(key) ?? { key, extensionName, phase, type: name, message, stack, count: 0 };
    known.count++;
    errors.set(key, known);
    // The same mistake in each frame is told ever more rarely.
    if (Number.isInteger(Math.log2(known.count))) report(known);
  };
}
