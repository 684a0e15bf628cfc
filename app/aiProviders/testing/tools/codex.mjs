/*
 * Stands in for the `codex` command-line tool. `runTool` takes the first command that begins the
 * arguments, so `login status` must stand before `login`. Besides single commands it has a server,
 * which answers JSON messages line by line until its input ends.
 */
import { createInterface } from 'node:readline';
import { expectArguments, runTool } from './runTool.mjs';

await runTool('codex', {
  'login status': ({ getState }) => {
    // The real tool says so on its error stream.
    console.error(getState().isSignedIn ? 'Logged in using ChatGPT' : 'Not logged in');
    process.exitCode = getState().isSignedIn ? 0 : 1;
  },
  login: ({ logIn }) => logIn('https://auth.openai.com/oauth/authorize?client_id=test&state=abc'),
  'app-server': async () => {
    const data = [
      { id: 'gpt-test', model: 'gpt-test' },
      { id: 'gpt-hidden', hidden: true },
      { id: 'gpt-small' },
    ];
    const results = { initialize: {}, 'model/list': { data } };
    for await (const line of createInterface({ input: process.stdin })) {
      const { id, method } = JSON.parse(line);
      // A message without an id is a notification and gets no answer.
      if (id)
        console.log(JSON.stringify({ id, result: results[/** @type {keyof typeof results} */ (method)] }));
    }
  },
  exec: ({ design }, rest) => {
    const isolation = ['--ignore-user-config', '--ignore-rules', '--ephemeral', '--skip-git-repo-check'];
    const features = [
      'shell_tool',
      'unified_exec',
      'view_image',
      'apps',
      'plugins',
      'browser_use',
      'computer_use',
    ];
    // Each feature becomes two arguments, such as `--disable` and `apps`. The order counts, since
    // `expectArguments` compares the whole list.
    const disabled = features.flatMap((feature) => ['--disable', feature]);
    expectArguments(rest, [...isolation, ...disabled, '--sandbox', 'read-only', '-']);
    return design();
  },
});
