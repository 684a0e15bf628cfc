/**
 * Holds the text that scripts/start.mjs prints for --help or -h before it sets anything up, so it
 * must work without installed packages and is a plain constant. Spaces and line breaks between the
 * backticks are printed as they stand. scripts/help.test.mjs searches it for the name of each flag
 * that the parser returns and of each command but SERVE_MCP, so a new one has to be written here
 * literally. That search accepts parts of longer words: a new flag --read would pass because of
 * --read-only, and still needs its own line.
 */
export const help = `Usage: npm start -- [PROJECT] [OPTIONS], or the same after "varnoth", if you have installed that command.

Opens the editor, with a project if you name its file.

  --run-command NAME       runs a command on the project instead, without a window. It ends with 0 if it has succeeded,
                           and else with 1. If the project is open in the editor, it runs there, and you save it.
  --cmd-args VALUE         an argument of the command: a file, JSON, or - for the standard input. Can be repeated.
  --results-path FILE      writes the result to this file, as JSON
  --json                   prints only the result on the standard output: messages go to the standard error
  --dry-run                RUN_EDITOR_FUNCTIONS and RUN_EDITOR_SCRIPT don't save the project
  --read-only              nothing may change the project
  --show                   shows the window in which the command runs
  --keep-open              shows it, and leaves it open after the command
  --mcp                    lets an AI agent work on the project, by MCP over the standard input and output
  --dev-tools              opens the developer tools
  --disable-update-check   doesn't look for updates

Commands

  EXPORT_HTML5_EXTERNAL      exports the game into a folder for web servers, and says which. Errors in the project prevent it
                             with --block-on-diagnostic-errors, and don't with --no-block-on-diagnostic-errors.
  RUN_ALL_TESTS              runs the gameplay tests, or those that --cmd-args names ("Player*"). The results are in
                             gameplay-test-results.json beside the project, unless --results-path names another file.
                             --timeout-ms and --loading-timeout-ms limit each test.
  IMPORT_EXTENSION_AND_SAVE  adds the extensions in the files that --cmd-args names, and always saves the project
  LIST_EDITOR_FUNCTIONS      lists the functions that agents can call
  RUN_EDITOR_FUNCTIONS       calls them, with the calls in --cmd-args, and saves the project
  RUN_EDITOR_SCRIPT          runs a script that calls them, and saves the project

Commands of the command palette work, too, by the names that they have in the code: SAVE_PROJECT.`;
