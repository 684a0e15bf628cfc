import { loggedText } from '../loggedText';
import type { AbstractDebuggerClient } from './AbstractDebuggerClient';
import type { LogType } from './messages';

/** The game's own URL only clutters a stack trace. */
const describeError = (error: Error) =>
  (error.stack ?? String(error)).replaceAll(new URL('.', location.href).href, '');
const toText = (value: unknown) => loggedText(value, describeError);

/** Forwards the game's console output and uncaught errors to the editor. */
export function reportConsole(client: AbstractDebuggerClient): void {
  const levels = { log: 'info', info: 'info', warn: 'warning', error: 'error' } as const;
  for (const [name, type] of Object.entries(levels) as [keyof typeof levels, LogType][]) {
    const write = console[name].bind(console);
    console[name] = (...values: unknown[]) => {
      write(...values);
      client.log(type, values.map(toText).join(' '));
    };
  }
  window.addEventListener('error', ({ error, message }) => client.log('error', toText(error ?? message)));
  window.addEventListener('unhandledrejection', ({ reason }) => client.log('error', toText(reason)));
}
