import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { expect, onTestFinished, test } from 'vitest';

test('an instance is picked, deleted, restored, dropped, duplicated and copied in the 3D editor', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'in-game-editor-'));
  cpSync('app/www/templates/blank-2d', join(folder, 'game'), { recursive: true });
  const file = join(folder, 'game', 'blank-2d.json');
  const readProject = () => JSON.parse(readFileSync(file, 'utf8'));
  const project = readProject();
  Object.assign(project.layouts[0], {
    objects: [
      { name: 'Box', type: 'Scene3D::Cube3DObject', content: { width: 1280, height: 720, depth: 50 } },
    ],
    instances: [{ name: 'Box', x: 0, y: 0, persistentUuid: 'box' }],
  });
  writeFileSync(file, JSON.stringify(project));
  const desktop = await openDesktopEditor(folder, file);
  onTestFinished(async () => {
    await desktop.close();
    rmSync(folder, { recursive: true, force: true });
  });
  const { page } = desktop;
  await page.setViewportSize({ width: 1200, height: 700 });
  await page.locator('#game-editor-toggle button').last().click();
  await page.frameLocator('iframe[title="Game Preview"]').getByLabel('Move').waitFor();
  const hole = (await page.locator('#instances-editor-embedded-game-frame-hole').boundingBox())!;

  /** Repeats the keys, which the game ignores until it has drawn its scene, and saves. */
  const savedAfter = (keys: string) =>
    expect.poll(
      async () => {
        await page.mouse.click(hole.x + hole.width / 2 - 60, hole.y + hole.height / 2 + 40);
        await page.keyboard.press(keys);
        await page.keyboard.press('Control+s');
        return readProject().layouts[0].instances.length;
      },
      { interval: 500 },
    );
  await savedAfter('Delete').toBe(0);
  await savedAfter('Control+z').toBe(1);

  await page.locator('[data-object-name="Box"]').hover();
  await page.mouse.down();
  await page.mouse.move(hole.x + hole.width / 2, hole.y + hole.height / 2, { steps: 5 });
  await page.getByText('Drag here to add to the scene').waitFor();
  await page.mouse.move(hole.x + hole.width / 2 + 10, hole.y + hole.height / 2);
  await page.mouse.up();
  await savedAfter('Shift').toBe(2);
  await savedAfter('Control+d').toBeGreaterThan(2);
  // The keys were repeated, and copies may still come.
  let length = 0;
  await savedAfter('Control+c').toSatisfy((count: number) => {
    const hasSettled = count === length;
    length = count;
    return hasSettled;
  });
  await savedAfter('Control+v').toBeGreaterThan(length);
});
