import { loggedText } from '../loggedText';
import type { ConsoleLog } from './messages';

const levels = ['log', 'info', 'warn', 'error'] as const;

const toText = (value: unknown) => loggedText(value, ({ message }) => message);

/**
 * Captures the game's console. `isFailure` distinguishes thrown errors from logs. Returns a function that stops
 * capturing.
 */
export function captureConsole(onLog: (log: ConsoleLog, isFailure: boolean) => void): () => void {
  const originals = levels.map((level) => console[level]);
  for (const level of levels) {
    const write = console[level];
    console[level] = (...values: unknown[]) => {
      write.apply(console, values);
      const isFailure = level === 'error' && values.some((value) => value instanceof Error);
      onLog({ level, message: values.map(toText).join(' ') }, isFailure);
    };
  }
  return () => {
    for (const [index, level] of levels.entries()) console[level] = originals[index]!;
  };
}
