import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DebuggedProject, openDebuggedProject } from './testing/openDebuggedProject';

let editor: DebuggedProject;
beforeAll(async () => {
  editor = await openDebuggedProject('blank-2d', {
    objects: [{ name: 'Label', type: 'TextObject::Text' }],
    instances: [{ name: 'Label' }],
    tests: {
      Written: '',
      Throws: "await harness.playFrames();\nharness.getObject('Dragon');",
      Passes: `const { behaviors } = harness.inspect(harness.getObject('Label'));
        harness.assert(behaviors.Opacity.Value === 255, 'Capabilities are inspected too');`,
      Frozen: "console.log('Freezing');\nwhile (true);",
      Endless: 'while (true) await harness.playFrames();',
    },
  });
});
afterAll(() => editor.close());

const properties = () => editor.page.locator('#gameplay-test-properties:visible');
const waitForStatus = (label: string) =>
  properties().getByRole('region', { name: 'Last run' }).getByText(label, { exact: true }).waitFor();
const stop = () =>
  editor.page.locator('#gameplay-test-frame').getByRole('button', { name: 'Stop the test' }).click();
const waitUntilPlaying = () =>
  properties()
    .getByText(/Playing the game - frame [1-9]/)
    .waitFor();

test('a test is written, fails on its line with a screenshot, is corrected and passes', async () => {
  const { page } = editor;
  await editor.runCommand('Open gameplay test...', 'Written');
  await page.click('.monaco-editor');
  await page.keyboard.insertText("await harness.playSeconds(1);\nharness.assert(1 > 2, 'It adds up');\n");
  await page.getByRole('button', { name: 'Run the test' }).click();
  await waitForStatus('Failed');
  await properties().getByRole('img', { name: 'end' }).waitFor();

  await properties().getByRole('link', { name: 'Line 2' }).click();
  await page.keyboard.press('Shift+End');
  await page.keyboard.insertText("harness.assert(2 > 1, 'It adds up');");
  await page.getByRole('button', { name: 'Run the test' }).click();
  await waitForStatus('Passed');
});

test('a test that freezes the game is stopped, and the next run works', async () => {
  await editor.runCommand('Launch new preview');
  const preview = await editor.waitForPage((page) => page.url().includes('//play-'));
  await preview.waitForSelector('canvas');
  const freezing = editor.page.waitForEvent('console', (log) => log.text() === 'Freezing');
  await editor.runCommand('Run gameplay test...', 'Frozen');
  await freezing;
  expect(await preview.evaluate("'The preview still answers'")).toBeTruthy();
  await preview.close();
  await stop();
  await waitForStatus('Stopped');
  await editor.runCommand('Run gameplay test...', 'Passes');
  await waitForStatus('Passed');
});

test('"Run all" reports each test', async () => {
  const { page } = editor;
  await editor.runCommand('Run all gameplay tests');
  await page.locator('#gameplay-test-frame').getByText('4/5').waitFor();
  await stop();
  const rows = page.locator('#gameplay-tests-report tbody tr');
  await rows.first().waitFor();
  expect(await rows.allTextContents()).toEqual([
    expect.stringMatching(/^WrittenPassed/),
    expect.stringMatching(/^ThrowsError.*Line 2: There is no instance of "Dragon"/),
    expect.stringMatching(/^PassesPassed/),
    expect.stringMatching(/^FrozenStopped/),
    expect.stringMatching(/^EndlessStopped.*not run/),
  ]);
  await page.getByRole('link', { name: 'Throws' }).click();
  await properties().getByRole('link', { name: 'Line 2:' }).waitFor();
});

test('a test ends with its project', async () => {
  const { page } = editor;
  await editor.runCommand('Save project');
  await editor.runCommand('Run gameplay test...', 'Endless');
  await waitUntilPlaying();
  await editor.runCommand('Reload project');
  await page.waitForSelector('#gameplay-test-frame', { state: 'detached' });
  await page.waitForSelector('#toolbar-preview-button:enabled');
  await editor.runCommand('Run gameplay test...', 'Passes');
  await page.locator('#gameplay-test-frame').getByText('Passed').waitFor();
});
