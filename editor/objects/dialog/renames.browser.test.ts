/*
 * Renames a global object and several of its parts in the desktop editor, then plays a preview to
 * see that a scene which uses them still works. A project is written to a temporary folder,
 * opened, edited through the dialogs and started. The running game writes its state into the page
 * title, which the test compares with the values expected from the events.
 */
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { action, always, event } from '@core/testing/writeEvents';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterAll, expect, test } from 'vitest';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-renames-'));
let editor: DesktopEditor;
// The editor is closed before its folder is deleted. The retries cover files that are still held
// for a moment after closing.
afterAll(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

const sprites = [{ image: 'hero.png', points: [{ name: 'Hand', x: 12, y: 0 }] }];
const hero = {
  name: 'Hero',
  type: 'Sprite',
  variables: [{ name: 'Score', type: 'number', value: 1 }],
  effects: [{ name: 'Aged', effectType: 'Sepia' }],
  animations: ['Idle', 'Run'].map((name) => ({ name, directions: [{ sprites }] })),
};

/**
 * The script already uses the new names Player and Old, so it finds the hero only once the renames
 * have reached the game.
 */
const showHeroInTitle = [
  "const [hero] = runtimeScene.getObjects('Player');",
  "document.title = [hero.x, hero.y, hero.getAnimationName(), hero.isEffectEnabled('Old')].join();",
];

/** Only the second scene uses the global object. */
function writeProject(): string {
  const project = new (createCoreLibrary().Project)();
  project.load({
    resources: { resources: [{ kind: 'image', name: 'hero.png', file: 'hero.png' }] },
    objects: [hero],
    layouts: [
      { name: 'Menu', events: [always(action('Scene', '"Level"'))] },
      {
        name: 'Level',
        instances: [{ name: 'Hero', initialVariables: [{ name: 'Score', type: 'number', value: 7 }] }],
        events: [
          always(
            action('ChangeAnimationName', 'Hero', '=', '"Run"'),
            action('EffectCapability::EffectBehavior::EnableEffect', 'Hero', 'Effect', '"Aged"', 'no'),
            action('SetX', 'Hero', '=', 'Hero.Score'),
            action('SetY', 'Hero', '=', 'Hero.PointX("Hand")'),
          ),
          event('jsCode', [], [], { inlineCode: showHeroInTitle }),
        ],
      },
    ],
  });
  // The image is copied next to `game.json` because the resource refers to it by bare file name.
  const folder = join(home, 'game');
  mkdirSync(folder);
  copyFileSync('app/www/templates/cloud-hopper/assets/coin_gold.png', join(folder, 'hero.png'));
  writeFileSync(join(folder, 'game.json'), JSON.stringify(project.save()));
  return join(folder, 'game.json');
}

test('another scene plays as before after a global object and its animation, point, variable and effect were renamed', async () => {
  editor = await openDesktopEditor(home, writeProject());
  const { page } = editor;
  // The locator is resolved again at each use, so it means whichever dialog is last at that time.
  // The first Apply below therefore confirms the points dialog and the second one the object
  // dialog.
  const dialog = page.getByRole('dialog').last();
  const click = (name: string) => dialog.getByRole('button', { name, exact: true }).click();

  await page.dblclick('[data-object-name="Hero"]');
  await dialog.getByLabel('Object name').fill('Player');
  await dialog.getByPlaceholder('Optional animation name').last().fill('Sprint');
  await click('Edit points');
  await dialog.getByPlaceholder('Point name').last().fill('Fist');
  await click('Apply');
  await dialog.getByRole('tab', { name: 'Variables' }).click();
  await dialog.getByLabel('Variable name').fill('Points');
  await dialog.getByRole('tab', { name: 'Effects' }).click();
  await dialog.getByPlaceholder('Enter the effect name').fill('Old');
  await click('Apply');

  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((each) => each.url().startsWith('http://play-'));
  // The instance's Score of 7 overrides the object's 1 and becomes x. The point lies 12 to the
  // right of the origin and is read after x was set, so y is 7 + 12 = 19. Run now plays as Sprint,
  // and the effect was switched off by the event. Polling gives the game time to start, switch
  // from Menu to Level and run its events.
  await expect.poll(() => game.title()).toBe('7,19,Sprint,false');
});
