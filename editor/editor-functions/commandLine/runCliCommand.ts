/*
 * Runs one command by name and turns its outcome into an exit status. It first waits for the
 * project's extensions, then looks in cliCommands, and falls back to the command palette of the
 * editor. Errors thrown on the way are logged and become status 1.
 */
import { delay } from '@foundation/async/delay';
import { findTool } from '../editorFunctions';
import { getErrorMessage } from '../model/results';
import { type CliContext, checkIsStillOpen } from './CliContext';
import { cliCommands } from './cliCommands';

/** Not every command of the palette says when it is done. */
const timeForPaletteCommand = 1500;

/** Resolves to the exit status. Never rejects. */
export async function runCliCommand(name: string, context: CliContext): Promise<0 | 1> {
  const { host } = context;
  try {
    if (!(await areExtensionsLoaded(context))) return 1;
    // Loading may have taken long enough for the user to open another project.
    checkIsStillOpen(context);
    const command = findTool(cliCommands, name);
    if (command) {
      await command(context);
      console.info(`[CLI] Command "${name}" finished successfully.`);
      return 0;
    }
    const running = host.launchCommand(name);
    if (!running) {
      console.error(
        `[CLI] Command "${name}" could not be dispatched: there is none of that name, or it can't run now.`,
      );
      return 1;
    }
    console.info(`[CLI] Command "${name}" dispatched (fire-and-forget).`);
    // Waits for whichever ends last: at least 1500 ms, and longer if the command's own promise
    // takes longer. A rejection ends the wait at once with status 1.
    await Promise.all([running, delay(timeForPaletteCommand)]);
    return 0;
  } catch (error) {
    console.error(`[CLI] Command "${name}" failed: ${getErrorMessage(error)}`);
    return 1;
  }
}

/**
 * A load error stops the command, whereas missing code files only cause a warning.
 */
async function areExtensionsLoaded({ host, desktop }: CliContext): Promise<boolean> {
  await host.getExtensions().ensureLoadFinished();
  const error = host.getExtensions().eventsFunctionsExtensionsError;
  if (error) {
    console.error(`[CLI] Project extensions failed to load: ${getErrorMessage(error)}`);
    return false;
  }
  const missing = await desktop.fs.promises.findMissing(
    Object.keys(host.getExtensions().getIncludeFileHashs()),
  );
  if (missing.length > 0)
    console.warn(
      `[CLI] Some generated extension code files are missing on disk (extension compatibility issue): ${missing.join(', ')}`,
    );
  return true;
}
