/*
 * Stands in for the `agy` command-line tool. `runTool` takes the first command that begins the
 * arguments, so `login --status` must stand before `login`.
 */
import { expectArguments, runTool } from './runTool.mjs';

await runTool('agy', {
  'login --status': ({ getState }) => {
    process.exitCode = getState().isSignedIn ? 0 : 1;
  },
  login: ({ logIn }) => logIn('https://accounts.google.com/o/oauth2/v2/auth?client_id=test&state=abc'),
  models: () => console.log('Models:\n\x1b[1m* gemini-test-pro\x1b[0m  the default\n│ gemini-test-flash │'),
  '--mode plan': ({ design }, rest) => {
    // The prompt is the last argument here, not the standard input.
    const prompt = rest.at(-1) ?? '';
    expectArguments(rest, ['--disable-slash-commands', '-p', prompt]);
    return design(prompt);
  },
});
