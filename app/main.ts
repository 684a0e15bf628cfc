/** The entry point of the main process. */
import { join } from 'node:path';
import { openDesktopShell } from '@shell/api';
import { parseVarnothArgs } from './commandLine/parseVarnothArgs';
import { getDevelopmentServer } from './loadPage';
import { openLog } from './log';
import { ProductConfig } from './ProductConfig';
import { startApplication } from './startApplication';
import { surviveExceptions } from './surviveExceptions';

const pageFolder = join(import.meta.dirname, '..', 'www');
const args = parseVarnothArgs(process.argv.slice(2));
if (args.mcp) args['run-command'] = 'SERVE_MCP';
// Standard output must contain nothing but the result of a command.
const isOutputTaken = args.mcp || args.json;
if (isOutputTaken) console.log = console.info = console.debug = console.error;

const shell = await openDesktopShell({
  name: ProductConfig.productName,
  icon: join(pageFolder, 'kelvaro.png'),
  scripts: import.meta.dirname,
  launchCommand: [process.execPath, join(import.meta.dirname, '..', '..', 'scripts', 'bin', 'varnoth')],
  developmentServer: process.env['VARNOTH_DEV_SERVER_URL'] && getDevelopmentServer(),
  reportError: (message, error) => log.error(message, error ?? ''),
});
const log = openLog(join(shell.app.getPath('userData'), 'logs', 'main.log'), {
  consoleToStandardError: isOutputTaken,
});
log.info(`${ProductConfig.productName} ${ProductConfig.productVersion}`);

await startApplication(shell, log, args, pageFolder);
// Not before: a start that fails has to end the process.
surviveExceptions(log);
