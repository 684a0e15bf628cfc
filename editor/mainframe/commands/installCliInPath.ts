/*
 * Asks the desktop shell to install the command and shows the outcome in an alert; without a shell
 * or an answer it ends silently.
 */
import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { Frame } from '../state/Frame';

/** Lets users start the editor from any terminal. */
export async function installCliInPath({ getServices }: Frame): Promise<void> {
  const result = await optionalRequire('channels')?.invoke('install-cli-in-path');
  if (!result) return;
  const { productName } = ProductConfig;
  // The status only chooses the title. The shell's message is escaped so that its characters
  // aren't read as Markdown.
  await getServices().dialogs.showAlert({
    title:
      result.status === 'success'
        ? msg('{productName} can be started from a terminal', { productName })
        : msg('The command could not be installed'),
    message: msg('{message}', { message: escapeMarkdown(result.message) }),
  });
}
