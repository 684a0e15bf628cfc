import { loggedText } from '../loggedText';
import { type ConsoleLog, shortenText } from './messages';

const levels = ['log', 'info', 'warn', 'error'] as const;

export type ToText = (value: unknown) => string;
const toPlainText: ToText = (value) => loggedText(value, ({ message }) => message);

/** Reports of failures end with the message of the error that is logged with them. */
const isRepeated = (value: unknown, before: unknown) =>
  value instanceof Error && typeof before === 'string' && before.endsWith(value.message);

/**
 * Captures the game's console. `isFailure` distinguishes thrown errors from logs. Returns a function that stops
 * capturing.
 */
export function captureConsole(
  onLog: (log: ConsoleLog, isFailure: boolean) => void,
  toText = toPlainText,
): () => void {
  const originals = levels.map((level) => console[level]);
  for (const level of levels) {
    const write = console[level];
    console[level] = (...values: unknown[]) => {
      write.apply(console, values);
      const isFailure = level === 'error' && values.some((value) => value instanceof Error);
      const message = values
        .filter((value, index) => !isRepeated(value, values[index - 1]))
        .map(toText)
        .join(' ');
      onLog({ level, message: shortenText(message) }, isFailure);
    };
  }
  return () => {
    for (const [index, level] of levels.entries()) console[level] = originals[index]!;
  };
}
