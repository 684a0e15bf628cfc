import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { playExportedGame } from '@editor/export/testing/playExportedGame';
import { expect, onTestFinished, test } from 'vitest';

test('a newcomer who clicks what the guide points at gets a space shooter', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-guide-'));
  const editor = await openDesktopEditor(home);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  });
  const { page } = editor;
  const { mouse } = page;
  await page.setViewportSize({ width: 1400, height: 850 });
  await page.click('#start-blank-2d');
  await page.click('#create-project-button');

  /** Waits until the guide says something, and its halo lies on an element with that text. Returns where. */
  async function locateHalo(callout: string, target: string | RegExp): Promise<[number, number]> {
    await page.locator('#kelvaro-guide-callout', { hasText: callout }).waitFor();
    const read = () =>
      page.evaluate(() => {
        const box = document.getElementById('kelvaro-guide-halo')?.getBoundingClientRect() ?? new DOMRect();
        const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
        const under = document.elementFromPoint(x, y);
        const control = under?.closest('button, select, [role="treeitem"]') ?? under;
        return { x, y, text: `${control?.id} ${control?.textContent}` };
      });
    let seen = await read();
    await expect
      .poll(async () => {
        const before = seen;
        seen = await read();
        return seen.x === before.x && seen.y === before.y ? seen.text : 'still moving';
      })
      .toMatch(target);
    return [seen.x, seen.y];
  }
  const click = async (callout: string, target: string | RegExp) =>
    mouse.click(...(await locateHalo(callout, target)));
  async function drag(object: string, right: number, down: number): Promise<[number, number]> {
    const [x, y] = await locateHalo(`Drag ${object}`, new RegExp(` ${object}$`));
    const canvas = (await page.locator('#instances-editor-canvas').boundingBox())!;
    await mouse.move(x, y);
    await mouse.down();
    await mouse.move(x - 40, y, { steps: 4 });
    const place: [number, number] = [
      canvas.x + canvas.width / 2 + right,
      canvas.y + canvas.height / 2 + down,
    ];
    await mouse.move(...place, { steps: 4 });
    await mouse.up();
    return place;
  }

  // Users click repeatedly in one place, and "hide" is beside "next".
  const getNextPosition = async () => (await page.locator('#kelvaro-guide-next').boundingBox())!.x;
  const position = await getNextPosition();
  for (const step of [2, 3, 4, 5]) {
    await page.click('#kelvaro-guide-next');
    await page.locator('#kelvaro-editor-guide', { hasText: `${step}/` }).waitFor();
    expect(Math.abs((await getNextPosition()) - position)).toBeLessThan(5);
  }
  await page.getByRole('button', { name: 'Step 1', exact: true }).click();

  await drag('Starfield', 0, 0);
  await drag('PlayerShip', 0, 130);
  const [x, y] = await drag('ScoreText', -280, -160);
  await page.locator('#kelvaro-guide-callout', { hasText: 'Select ScoreText' }).waitFor();
  await mouse.click(x + 8, y + 6);
  // On a slow computer, the panel shows the ship for a moment longer, and a choice there is made for the ship.
  await page.locator('#instance-properties-editor', { hasText: 'ScoreText' }).waitFor();
  await locateHalo('set Layer to HUD', 'Layer');
  await page.selectOption('#Layer', 'HUD');
  await click('Open the Level 1 (Events) tab', '(Events)');

  const addEvent = () => click('Add a new event', 'toolbar-add-event-button');
  async function add(kind: 'condition' | 'action', name: string, values: Record<string, string> = {}) {
    await click(`"${name}"`, `Add ${kind}`);
    await page.click('#kelvaro-guide-fill-search');
    await click('in the results below', name);
    const form = page.locator('#instruction-parameters-container');
    for (const [label, value] of Object.entries(values)) {
      const field = form
        .getByLabel(new RegExp(`^${label}`))
        .and(page.locator('input, textarea, select'))
        .last();
      if (value === 'yes') await form.getByRole('button', { name: 'Yes' }).click();
      else if (await field.evaluate(({ tagName }) => tagName === 'SELECT')) await field.selectOption(value);
      else {
        await field.fill(value);
        await field.blur();
      }
    }
    await click('click OK', 'ok-button');
    await page.locator('#instruction-editor-dialog').waitFor({ state: 'detached' });
  }
  const timer = { "Timer's name": '"Spawn"' };
  const create = (Object: string, X: string, Y: string) =>
    add('action', 'Create an object', { Object, X, Y });
  await addEvent();
  await add('condition', 'At the beginning of the scene');
  await add('action', 'Start (or reset) a scene timer', timer);
  await add('action', 'Play a music file', {
    Audio: 'assets/music/space_theme.m4a',
    Repeat: 'yes',
    Volume: '45',
  });
  await addEvent();
  await add('condition', 'Key pressed', { 'Key to check': 'Space' });
  await add('condition', 'Trigger once while true');
  await create('Laser', 'PlayerShip.X()', 'PlayerShip.Y() - 40');
  await addEvent();
  await add('condition', 'Value of a scene timer', { ...timer, Sign: '>', Time: '0.8' });
  await add('action', 'Start (or reset) a scene timer', timer);
  await create('Meteor', 'RandomInRange(60, 1220)', '-60');
  await addEvent();
  await add('condition', 'Collision', { 'Object 1': 'Laser', 'Object 2': 'Meteor' });
  await create('Explosion', 'Meteor.X()', 'Meteor.Y()');
  await add('action', 'Delete the object', { Object: 'Meteor' });
  await add('action', 'Change variable value', { Variable: 'Score', Sign: '+', Value: '10' });
  await add('action', 'Change the text', { Object: 'ScoreText', Text: '"SCORE: " + ToString(Score)' });
  await page.click('#kelvaro-guide-close');
  await page.click('#kelvaro-guide-toggle');
  await locateHalo('Press Preview to play', 'toolbar-preview-button');

  const site = join(home, 'site');
  await page.click('#toolbar-publish-button');
  for (const card of ['browser', 'external-websites']) await page.click(`#publish-${card}`);
  await page.locator('#export-dialog').getByRole('textbox').fill(site);
  await page.click('[id^=launch-export-]');
  await page.getByText(`The game is in ${site}`).waitFor();

  await playExportedGame(site, async (game) => {
    /** The player's part: gets below a meteor. */
    const aimAndReadScore = `(() => {
      const scene = gamePage.game.getSceneStack().getCurrentScene();
      const [ship] = scene.getObjects('PlayerShip');
      const meteor = scene.getObjects('Meteor').findLast(({ y }) => y < ship.y - 200);
      if (meteor) ship.setX(meteor.x);
      return scene.getObjects('ScoreText')[0].getText();
    })()`;
    await expect
      .poll(async () => {
        await game.keyboard.press('Space', { delay: 100 });
        return game.evaluate(aimAndReadScore);
      })
      .toMatch(/^SCORE: [1-9]\d*0$/);
  });
});
