/**
 * What agents wait for: they are connected within 3 s. On a project of 20 MB, a small change or a read takes 100 ms, and
 * a script 3 ms for each of its calls.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { buildBigProject } from '@core/testing/bigProject';
import { afterAll, beforeAll, bench, describe } from 'vitest';
import { type Agent, connectOverStdio, writeProjectFile } from './testing/connectAgent';

const makeFolder = () => mkdtempSync(join(tmpdir(), 'kelvaro-agents-'));
/**
 * The shared agent stays connected from the first folder while the last benchmark connects from
 * the second.
 */
const [folder, secondFolder] = [makeFolder(), makeFolder()];
let file: string;
let agent: Agent;

/**
 * Sets the same value each time, so repeating it doesn't make the project grow between iterations.
 */
const change = {
  scope: { type: 'project' },
  changes: [{ test_name: 'Test', changed_properties: [{ property_name: 'description', new_value: 'New' }] }],
};

beforeAll(async () => {
  createCoreLibrary();
  const project = buildBigProject();
  // `change` finds its test by name, so the test has to exist before the project is written.
  project.getTests().insertNewTest('Test', 0);
  file = writeProjectFile(folder, project);
  agent = await connectOverStdio(folder, file);
  // Makes the change once outside the measurements.
  await agent.call('change_gameplay_tests', change);
});
afterAll(() => agent.client.close());

/**
 * With a `time` of 0 the number of iterations decides how long a benchmark runs: `times(30)`
 * measures 30 calls after one to warm up. `throws` makes a failing call fail the benchmark.
 */
const times = (iterations: number) => ({
  iterations,
  time: 0,
  warmupIterations: 1,
  warmupTime: 0,
  throws: true,
});

describe('an agent on a project of 20 MB', () => {
  bench('makes a small change', () => agent.call('change_gameplay_tests', change), times(30));
  bench(
    "reads a scene's events",
    () => agent.call('read_events_source', { scene_name: 'Scene 7' }),
    times(30),
  );
  // At the 3 ms a call stated above, 600 calls may take 1.8 s. The change is pasted in as JSON,
  // which is also a valid JavaScript literal.
  bench(
    'runs a script of 600 calls, the most that one may make',
    () =>
      agent.call('run_script', {
        js_code: `for (let call = 0; call < 600; call++) await change_gameplay_tests(${JSON.stringify(change)});`,
      }),
    times(3),
  );
  bench(
    'connects and disconnects',
    async () => (await connectOverStdio(secondFolder, file)).client.close(),
    times(3),
  );
});
