/** The script that lets the editor play the game: only previews for gameplay tests have it. */
import { type AbstractDebuggerClient, registerDebuggerCommands } from '../debugger';
import { addGameCompanion } from '../engine';
import { GameplayTestHarness } from './GameplayTestHarness';
import type { TestRequest } from './messages';
import { TestRun } from './TestRun';
import { isolateTestStorage } from './testStorage';

/** For the scripts that extensions declare with `addGameplayTestIncludeFile`: adds methods to `harness`. */
function addHarnessHelpers(helpers: Record<string, unknown> & ThisType<GameplayTestHarness>): void {
  for (const [name, helper] of Object.entries(helpers))
    if (name in GameplayTestHarness.prototype) console.warn(`The harness already has "${name}".`);
    else Object.assign(GameplayTestHarness.prototype, { [name]: helper });
}

export const gameplayTests = { GameplayTestHarness, addHarnessHelpers };

/** The game answers the editor while it still loads, but tests must wait for its renderer. */
let pageStarted = Promise.resolve();

addGameCompanion((page) => {
  isolateTestStorage();
  pageStarted = new Promise((resolve) => {
    // Only tests advance time.
    page.requestFrame = () => resolve();
  });
  // Tests continue where the game would close its window.
  page.game.onStopped = () => {};
});

let current: TestRun | null = null;

async function runTest(
  client: AbstractDebuggerClient,
  request: TestRequest,
  messageId: number | string | undefined,
): Promise<void> {
  const run = new TestRun(client.page, pageStarted, request, (payload) =>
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
