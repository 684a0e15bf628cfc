import type { ShellWindow } from '@shell/api';
import type { AppArguments } from '../channels';

const tags = ['verbose', 'info', 'warning', 'error'];

/** The line to write for a message of a page's console; null when it isn't worth one. */
function formatConsoleMessage({ level, text }: { level: number; text: string }): string | null {
  // Lines that begin with "%c" are decoration, and those with the mark have been relayed already.
  if (level < 1 || text.startsWith('%c') || text.includes('[renderer:')) return null;
  return `[renderer:${tags[level] ?? 'log'}] ${text}\n`;
}

/**
 * Whoever runs a command reads what its page says in the terminal. It is written past the log, which would show up
 * in the page's console again.
 */
export function relayConsole(
  { webContents }: ShellWindow,
  args: Pick<AppArguments, 'json' | 'mcp'>,
  output: { stdout: Pick<NodeJS.WriteStream, 'write'>; stderr: Pick<NodeJS.WriteStream, 'write'> } = process,
): void {
  webContents.on('console-message', (message) => {
    const line = formatConsoleMessage(message);
    const isForErrors = message.level >= 2 || args.json || args.mcp;
    if (line) (isForErrors ? output.stderr : output.stdout).write(line);
  });
}
