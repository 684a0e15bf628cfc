/** The commands of `--run-command`. Each succeeds by resolving, and fails by throwing. */
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { refuse } from '../model/results';
import { toResultJson } from '../model/toResultJson';
import {
  isForbiddenWhenReadOnly,
  listEditorFunctions,
  type OutsideCall,
  parseEditorFunctionCalls,
  runEditorFunctionCalls,
} from '../runEditorFunctionCalls';
import { type CliContext, checkIsStillOpen, printJson, readCmdArgValue, writeCliResults } from './CliContext';
import { runAllTests } from './runAllTests';

/**
 * runCliCommand looks a command up here by name, once the extensions are loaded and the project is
 * known to be open. All commands get the same context, and their JSON goes through printJson or
 * writeCliResults, so that `--json` keeps standard output to JSON alone.
 */
export const cliCommands: Readonly<Record<string, (context: CliContext) => Promise<void>>> = {
  async EXPORT_HTML5_EXTERNAL(context) {
    const { host, project, flags } = context;
    // The flag wins whenever it is given, even as false, because `??` falls through only on null
    // or undefined. The user's preference counts only when the flag is absent.
    const isBlocking = flags['block-on-diagnostic-errors'] ?? host.blocksExportOnDiagnosticErrors();
    const errorsCount = isBlocking ? findProjectDiagnosticErrors(project).length : 0;
    if (errorsCount > 0) {
      console.error(`[CLI] Diagnostic report has ${errorsCount} error(s). Export blocked.`);
      refuse('Export blocked by diagnostic errors.');
    }
    const { outputDir } = await host.exportHtml5(project);
    console.info(`[CLI] Game exported to: ${outputDir}`);
    console.info('[CLI] To play it, upload the folder to a web host, or serve it with a web server.');
    await printJson(context, toResultJson({ exportedTo: outputDir }, 2));
  },

  async IMPORT_EXTENSION_AND_SAVE(context) {
    const { host, desktop, project, commandArgs, flags } = context;
    if (commandArgs.length === 0)
      refuse('[CLI] IMPORT_EXTENSION_AND_SAVE requires at least one path via --cmd-args.');
    if (flags['read-only']) refuse(getReadOnlyMessage('IMPORT_EXTENSION_AND_SAVE'));
    const names = await host.importExtensions(
      project,
      commandArgs.map((file) => desktop.path.resolve(file)),
    );
    // An import that resolves with no names counts as a failure too, so a save never follows an
    // import that brought nothing.
    if (names.length === 0) refuse('[CLI] Extension import failed or produced no extensions.');
    // saveProject isn't told which project to save, and the import took time. Without this check,
    // a project opened meanwhile could be the one that gets saved.
    checkIsStillOpen(context);
    // Null stands for a successful save, and a text says what went wrong.
    const problem = await host.saveProject();
    if (problem !== null) refuse(`[CLI] Extension imported but project save failed. ${problem}`);
    await printJson(context, toResultJson({ importedExtensions: names }, 2));
  },

  RUN_ALL_TESTS: runAllTests,

  LIST_EDITOR_FUNCTIONS: (context) => writeCliResults(context, { functions: listEditorFunctions() }),

  async RUN_EDITOR_FUNCTIONS(context) {
    if (context.commandArgs.length === 0)
      refuse(
        '[CLI] RUN_EDITOR_FUNCTIONS requires the calls (a JSON file, inline JSON or - for stdin) via --cmd-args.',
      );
    // The arguments are read side by side, but Promise.all keeps their order: a file with two
    // calls and then one with three give a list of five in that order. If one can't be read or
    // parsed, nothing runs.
    const texts = await Promise.all(context.commandArgs.map((value) => readCmdArgValue(context, value)));
    const calls = texts.flatMap((text) => parseEditorFunctionCalls(JSON.parse(text)));
    // The whole list is checked before the first call runs, so a forbidden third call also keeps
    // the first two from running.
    const forbidden = context.flags['read-only'] && calls.find(isForbiddenWhenReadOnly);
    if (forbidden) refuse(getReadOnlyMessage(forbidden.name));
    await runCliEditorFunctionCalls(context, calls);
  },

  async RUN_EDITOR_SCRIPT(context) {
    const [source, ...others] = context.commandArgs;
    if (!source || others.length > 0)
      refuse('[CLI] RUN_EDITOR_SCRIPT requires one script (a .js file or - for stdin) via --cmd-args.');
    // The script becomes a single run_script call, which gives it the same saving and reporting as
    // other calls. Here `--read-only` doesn't refuse the command but is passed on as
    // runScriptReadOnly.
    const args = { title: 'CLI script', js_code: await readCmdArgValue(context, source) };
    await runCliEditorFunctionCalls(context, [{ name: 'run_script', arguments: args }]);
  },

  SERVE_MCP({ project, flags, onMcpProjectReady }) {
    // Only that flag makes the main process relay the standard input.
    if (!flags.mcp) refuse('[CLI] Start the MCP server with --mcp.');
    // The promise returned below never settles, so runCliCommand neither logs an end nor returns
    // an exit status. Whatever must happen has to happen before it.
    onMcpProjectReady();
    console.info(`[CLI] MCP server ready for "${project.getName()}".`);
    // The main process exits when its standard input closes.
    return new Promise(() => {});
  },
};

const getReadOnlyMessage = (name: string): string =>
  `[CLI] "${name}" modifies the project, which --read-only forbids.`;

/**
 * Runs the calls, saves if needed, writes the results and only then throws, so that the caller
 * gets the results of a failed run as well.
 */
async function runCliEditorFunctionCalls(context: CliContext, calls: OutsideCall[]): Promise<void> {
  const { host, flags, isRunInOpenedEditor } = context;
  checkIsStillOpen(context);
  const result = await runEditorFunctionCalls(host, calls, { runScriptReadOnly: !!flags['read-only'] });
  // In an editor that is open, saving is up to the user.
  const mustSave = result.didModifyProject && !isRunInOpenedEditor && !flags['dry-run'];
  // mustSave doesn't look at result.success: changes reported by a run that failed later are saved
  // too.
  const problem = mustSave ? await host.saveProject() : null;
  // A null problem can also mean that no save was tried, hence the test of mustSave.
  const savedProject = mustSave && problem === null;
  await writeCliResults(context, { ...result, savedProject });
  if (problem !== null) refuse(`[CLI] The project was changed but could not be saved. ${problem}`);
  if (result.success) return;
  const notRun =
    result.notRunCalls.length > 0 ? ` (${result.notRunCalls.length} following call(s) not run)` : '';
  refuse(`"${result.results.at(-1)?.name}" failed${notRun}.`);
}
