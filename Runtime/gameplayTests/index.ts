/** The script that lets the editor play the game: only previews for gameplay tests have it. */
import { type AbstractDebuggerClient, registerDebuggerCommands } from '../debugger';
import { addGameCompanion } from '../engine';
import { GameplayTestHarness } from './GameplayTestHarness';
import type { TestRequest } from './messages';
import { TestRun } from './TestRun';

export const gameplayTests = { GameplayTestHarness };

addGameCompanion((page) => {
  // Only tests advance time. They continue where the game would close its window.
  page.requestFrame = () => {};
  page.game.onStopped = () => {};
});

let current: TestRun | null = null;

async function runTest(
  client: AbstractDebuggerClient,
  request: TestRequest,
  messageId: number | string | undefined,
): Promise<void> {
  const run = new TestRun(client.page, request, (payload) =>
    client.send({ command: 'gameplayTest.progress', messageId, payload }),
  );
  current = run;
  const payload = await run.run();
  if (current === run) current = null;
  client.send({ command: 'gameplayTest.result', messageId, payload });
}

registerDebuggerCommands({
  'gameplayTest.run': (client, { payload, messageId }) => {
    current?.stop('stopped');
    void runTest(client, payload as TestRequest, messageId);
  },
  'gameplayTest.stop': () => current?.stop('stopped'),
});
