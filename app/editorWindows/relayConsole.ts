import type { ShellWindow } from '@shell/api';
import type { AppArguments } from '../channels';
import { hideSecretsOfUrls } from '../log';

const tags = ['verbose', 'info', 'warning', 'error'];

/** The line to write for a message of a page's console; null when it isn't worth one. */
function formatConsoleMessage({ level, text }: { level: number; text: string }): string | null {
  // Lines that start with "%c" are decoration, and those with the mark have been relayed already.
  if (level < 1 || text.startsWith('%c') || text.includes('[renderer:')) return null;
  return `[renderer:${tags[level] ?? 'log'}] ${hideSecretsOfUrls(text)}\n`;
}

/**
 * Prints a page's console in the terminal of a command. It bypasses the log, which would echo it back to the page's
 * console. Returns the function that stops it.
 */
export function relayConsole(
  { webContents }: ShellWindow,
  args: Pick<AppArguments, 'json' | 'mcp'>,
  output: { stdout: Pick<NodeJS.WriteStream, 'write'>; stderr: Pick<NodeJS.WriteStream, 'write'> } = process,
): () => void {
  return webContents.on('console-message', (message) => {
    const line = formatConsoleMessage(message);
    const isForErrors = message.level >= 2 || args.json || args.mcp;
    if (line) (isForErrors ? output.stderr : output.stdout).write(line);
  });
}
