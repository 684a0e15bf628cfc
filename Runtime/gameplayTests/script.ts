/** Compiles the script of a test, and traces errors back to its lines. */
import type { GameplayTestHarness } from './GameplayTestHarness';

type Script = (harness: GameplayTestHarness) => Promise<void>;

const fileName = 'gameplay-test.js';

/** The source starts on the first line of the wrapper, so that stack traces have its line numbers. */
const wrap = (source: string) => `(async function (harness) {${source}\n})\n//# sourceURL=${fileName}`;

/** The stack of a syntax error has no position in the code. The error event of a script element does. */
function findSyntaxErrorLine(source: string): number | undefined {
  let line: number | undefined;
  const onError = (event: ErrorEvent) => {
    line = Math.min(event.lineno, source.split('\n').length);
    event.preventDefault();
  };
  const element = document.createElement('script');
  element.text = wrap(source);
  window.addEventListener('error', onError);
  document.head.append(element);
  window.removeEventListener('error', onError);
  element.remove();
  return line;
}

const withLine = (message: string, line: number | undefined) => (line ? `Line ${line}: ${message}` : message);

export function compileScript(source: string): Script {
  try {
    // biome-ignore lint/security/noGlobalEval: running the user's script is the job, and `Function` shifts its lines
    return globalThis.eval(wrap(source));
  } catch (error) {
    throw new Error(withLine(String(error), findSyntaxErrorLine(source)));
  }
}

/** The innermost line of the script in the error's stack. */
export function findScriptLine({ stack = '' }: Error): number | undefined {
  const [, after] = stack.split(`${fileName}:`);
  return after ? Number.parseInt(after, 10) : undefined;
}

export const describeScriptError = (error: unknown): string =>
  error instanceof Error ? withLine(error.message, findScriptLine(error)) : String(error);
