/*
 * Drives a real editor page and the preview pages it opens, and checks both what the debugger
 * shows and what changes in the game. The tests share one editor and must run in order: the first
 * launches the preview, the second pauses and changes it, and the third expects it still paused
 * with those changes.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  codeEvent,
  type DebuggedProject,
  groupEvent,
  openDebuggedProject,
} from './testing/openDebuggedProject';

/**
 * Set before the first test, so the helpers below may read it only when called.
 */
let editor: DebuggedProject;
beforeAll(async () => {
  editor = await openDebuggedProject('blank-2d', {
    variables: [
      { name: 'Player', type: 'structure', children: [{ name: 'Lives', type: 'number', value: 3 }] },
    ],
    objects: [{ name: 'Label', type: 'TextObject::Text' }],
    instances: [{ name: 'Label', x: 10, y: 20 }],
    events: [
      groupEvent('Quick', codeEvent("window.scene ??= (console.log('Started'), runtimeScene);")),
      groupEvent('Slow', codeEvent('for (const end = performance.now() + 8; performance.now() < end; );')),
      codeEvent("throw new Error('No dragon');"),
    ],
  });
});
afterAll(() => editor.close());

const click = (name: string) => editor.page.getByRole('button', { name, exact: true }).click();
const choose = (name: string | RegExp) =>
  editor.page.locator('#debugger').getByRole('treeitem', { name }).click();
/**
 * Asked anew at each use, as previews open and close during the tests.
 */
const getGames = () => editor.getPages().filter((page) => page.url().includes('//play-'));
const getListed = () => editor.page.locator('#debugger-selector option').allTextContents();

/**
 * Enter confirms the value; filling in the text is not relied on to do so.
 */
async function enter(name: string, text: string): Promise<void> {
  await editor.page.locator('#selected-inspector').getByRole('textbox', { name, exact: true }).fill(text);
  await editor.page.keyboard.press('Enter');
}

test('the console shows logs and the error of an event, and the profiler the slow group', async () => {
  const { page } = editor;
  await editor.runCommand('Launch preview with debugger');
  await page.getByRole('log').getByText('Started').waitFor();
  await page
    .getByRole('log')
    .getByText(/event 3 of .* failed: No dragon/)
    .waitFor();

  await click('Start profiling');
  // Waits until profiling is under way, so that the ten frames below fall into it.
  await page.getByText('Profiling...').waitFor();
  await getGames()[0]!.evaluate(async () => {
    for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame);
  });
  await click('Stop profiling');
  // Text that isn't a number counts as 0, since NaN would fail the comparisons.
  const getTime = async (name: string) =>
    Number.parseFloat(await page.getByRole('row', { name }).getByRole('cell').nth(1).innerText()) || 0;
  // The Slow group spins for 8 ms at each run, so 7 leaves some room for rounding.
  expect(await getTime('Slow')).toBeGreaterThan(7);
  expect(await getTime('Quick')).toBeLessThan(await getTime('Slow'));
});

test('a variable and an instance of the paused game are changed', async () => {
  const [game] = getGames();
  await click('Pause');
  await choose('Scene variables');
  // Text for a number has to be refused before the valid 9 is entered.
  await enter('value', 'many');
  await editor.page.getByText('Invalid value').waitFor();
  await enter('value', '9');
  // Polled, as the edit reaches the game's page with a delay.
  await expect
    .poll(() => game!.evaluate("scene.getVariables().get('Player').toObject()"))
    .toEqual({ Lives: 9 });

  await choose('Label (1)');
  // Instances are listed by number below their object, which has just one here.
  await choose(/^#/);
  await enter('X position', '250');
  await expect.poll(() => game!.evaluate("scene.getObjects('Label')[0].getX()")).toBe(250);
});

test('a second preview has a state of its own, and closing it goes back to the first', async () => {
  const { page } = editor;
  const [first] = getGames();
  await editor.runCommand('Launch new preview');
  // The first preview keeps its pause while the second plays.
  await expect
    .poll(getListed)
    .toEqual([expect.stringContaining('(Paused)'), expect.stringContaining('(Playing)')]);
  // The new preview's profiler is empty although the first one has been profiled.
  await page.getByText('Never run').waitFor();
  await click('Start profiling');
  // Closed in the middle of profiling, which must not disturb the return to the first.
  await getGames()
    .find((game) => game !== first)!
    .close();
  await expect.poll(getListed).toEqual([expect.stringContaining('(Paused)')]);
  // Both the selected instance and the 250 from the test before are back.
  await expect.poll(() => page.getByRole('textbox', { name: 'X position' }).inputValue()).toBe('250');
  await first!.close();
  await page
    .getByText('Run a preview and you will be able to inspect it with the debugger.', { exact: true })
    .waitFor();
});
