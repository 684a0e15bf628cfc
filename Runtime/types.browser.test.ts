import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';

test('the code editor gets the types of the runtime, and finds errors with them', () => {
  const folder = mkdtempSync(join(tmpdir(), 'runtime-types-'));
  const script = join(folder, 'event.js');
  writeFileSync(
    script,
    `/** @param {vnrt.RuntimeScene} runtimeScene @param {vnrt.RuntimeObject[]} objects
      * @param {EventsFunctionContext} eventsFunctionContext
      * @param {vnrt.gameplayTests.GameplayTestHarness} harness */
    async function run(runtimeScene, objects, eventsFunctionContext, harness) {
      for (const object of objects) object.setX(vnrt.evtTools.camera.getCameraX(runtimeScene, ''));
      eventsFunctionContext.returnValue = runtimeScene.getVariables().get('Score').getAsNumber();
      await harness.playFrames(2);
      runtimeScene.getVariables().get('Score').setNumber('not a number');
    }`,
  );
  const options = '--ignoreConfig --noEmit --allowJs --checkJs --strict --skipLibCheck false --target es2022';
  const types = 'dist/Runtime-sources/vnrt.d.ts';
  const compiler = ['node_modules/typescript/bin/tsc', ...options.split(' '), '--types', '', types, script];
  const { stdout } = spawnSync(process.execPath, compiler, { encoding: 'utf8' });
  rmSync(folder, { recursive: true });
  expect(stdout.match(/error TS/g)).toHaveLength(1);
  expect(stdout).toContain("Argument of type 'string' is not assignable to parameter of type 'number'");
});
