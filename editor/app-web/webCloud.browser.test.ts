/** Projects in the cloud, in a plain browser. */
import { logIn } from '@editor/account/testing/logIn';
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import {
  addPicture,
  answer,
  createCloudGame,
  openCloudGame,
  readGame,
} from '@editor/storage/cloud/testing/cloudPeople';
import { openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';

/**
 * Saves under another name, in the storage whose button is given, and returns once the editor has
 * confirmed it. The proposed name is accepted as it is.
 */
async function saveTo(page: Page, place: string): Promise<void> {
  await waitForShortcuts(page);
  await page.keyboard.press('Control+Shift+S');
  await page.getByRole('dialog').getByRole('button', { name: place }).click();
  await answer(page, 'Save');
  await page.getByText('Project properly saved').waitFor();
}

/**
 * Polls, because a picture appears before it has loaded. A natural width of 0 means that it is
 * broken or still loading.
 */
const expectPicture = (page: Page, objectName: string) =>
  expect
    .poll(() =>
      page
        .locator(`[data-object-name="${objectName}"] img`)
        .first()
        .evaluate(({ naturalWidth }: HTMLImageElement) => naturalWidth),
    )
    .toBeGreaterThan(1);

/** A browser, in which Ada has a new cloud game: "Reef". */
async function openReef(): Promise<{ page: Page; services: LocalServices }> {
  // Each test has services and a site of its own, so it can empty or damage their state without
  // affecting others.
  const services = await startServices();
  const site = await openEditorSite();
  // Registered before the page is opened, so that both servers also stop when a later step fails.
  onTestFinished(async () => {
    await site.close();
    await services.close();
  });
  const servers = { servicesUrl: services.url };
  const page = await openEditorPage(site, servers, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  await createCloudGame(page, 'Reef');
  return { page, services };
}

test('pictures come along to the cloud, and from there into the browser', async () => {
  const { page, services } = await openReef();
  await addPicture(page, 'Logo');
  // The upload has to be finished before the object is applied and the project is saved elsewhere.
  await expect
    .poll(() => [...services.state.projectFiles.keys()].some((path) => path.endsWith('-kelvaro.png')))
    .toBe(true);
  await page.getByRole('button', { name: 'Apply', exact: true }).last().click();

  await saveTo(page, 'This browser');
  // The copy has its own pictures.
  services.state.projects.clear();
  // With the projects and files gone from the services, the pictures seen after the reload have to
  // come from the browser's copy.
  services.state.projectFiles.clear();
  await page.reload();
  // The copy belongs to the same game.
  await openCloudGame(page, 'Reef');
  // "Hero" comes from the new game and "Logo" was added above: both kinds of pictures have to
  // survive the copy.
  await expectPicture(page, 'Hero');
  // Closes the section, so that the one below is in view.
  await page.click('#global-objects');
  await expectPicture(page, 'Logo');

  await saveTo(page, 'Varnoth Cloud');
  await expectPicture(page, 'Logo');
  // Both saves added " - Copy" to the name: the first went to the browser, the second back to the
  // cloud.
  const { resources } = JSON.parse(readGame(services, 'Reef - Copy - Copy')).resources;
  const start = `${services.url}/files/project-resources/`;
  // Resources are listed here when they still have another address, such as a blob URL, which
  // would mean nothing outside this page.
  expect(resources.filter(({ file }: { file: string }) => !file.startsWith(start))).toEqual([]);
});

test('an animation is edited in a window of its own, and uploaded', async () => {
  const { page, services } = await openReef();
  const hero = page.locator('[data-object-name="Hero"]');
  await hero.dblclick();
  const edit = page.getByRole('button', { name: 'Edit with Tessel' });
  // For clicks that should end in a warning instead of a window. Returns the text of the warning,
  // after checking that no further page is open.
  const clickAndReadWarning = async (button: Locator): Promise<string> => {
    const warning = page.waitForEvent('dialog');
    // The native dialog blocks the page, and the click may not finish before it is accepted, so
    // both run together.
    await Promise.all([button.click(), warning.then((dialog) => dialog.accept())]);
    await page.locator('#external-editor-opened-dialog').waitFor({ state: 'detached' });
    expect(page.context().pages()).toEqual([page]);
    return (await warning).message();
  };

  // Waiting starts along with the click, or the event could be missed.
  const [canceled] = await Promise.all([page.waitForEvent('popup'), edit.first().dblclick()]);
  await canceled.getByRole('button', { name: 'Save' }).waitFor();
  // A double click must open just one window.
  expect(page.context().pages()).toEqual([page, canceled]);
  await answer(page, 'Cancel');
  // Cancelling in the editor also has to close the drawing window.
  await Promise.all([canceled.waitForEvent('close'), answer(page, 'Cancel edition')]);

  const [drawing] = await Promise.all([page.waitForEvent('popup'), edit.first().click()]);
  const tessel = drawing.frameLocator('#tessel-frame');
  await tessel.getByRole('button', { name: 'Add a layer' }).click();
  await tessel.getByRole('button', { name: 'Fill' }).click();
  // Only the window itself can ask for this.
  await page.evaluate(() => window.postMessage({ id: 'close' }));
  // Fills from near the top left corner, whose pixel readCorner looks at below.
  await tessel.getByLabel('Drawing', { exact: true }).click({ position: { x: 2, y: 2 } });
  await drawing.getByRole('button', { name: 'Save' }).click();
  await answer(page, 'Apply');
  // Returns the origin of the picture and its top left pixel as red, green, blue and alpha. The
  // canvas is a single pixel, so the rest of the picture falls outside.
  const readCorner = () =>
    hero.locator('img').evaluate(async ({ src }: HTMLImageElement) => {
      // Fetched and decoded from a blob, since drawing the image of another origin directly would
      // make the canvas unreadable.
      const response = await fetch(src, { credentials: 'include' });
      const context = new OffscreenCanvas(1, 1).getContext('2d')!;
      context.drawImage(await createImageBitmap(await response.blob()), 0, 0);
      return `${new URL(src).origin} ${context.getImageData(0, 0, 1, 1).data.join()}`;
    });
  // Opaque white, from the services' address: the drawing was applied and also uploaded. It polls
  // because the upload takes a while.
  await expect.poll(readCorner).toBe(`${services.url} 255,255,255,255`);

  // The layers still belong to the image that was uploaded.
  await hero.dblclick();
  const [reopened] = await Promise.all([page.waitForEvent('popup'), edit.first().click()]);
  const layers = reopened.frameLocator('#tessel-frame').getByLabel('Name of the layer');
  // The layer that was added before is still separate, so it wasn't merged into the uploaded
  // picture.
  await expect.poll(() => layers.count()).toBe(2);
  await reopened.getByRole('button', { name: 'Cancel' }).click();

  // A frame that the drawing lacks would be removed with its points and masks.
  const { projectFiles } = services.state;
  // Removes one frame from the services, so that the second animation can't be read completely.
  projectFiles.delete([...projectFiles.keys()].find((path) => path.endsWith('walk_b.png'))!);
  expect(await clickAndReadWarning(edit.nth(1))).toContain(
    "can't be read: assets/character_green_walk_b.png.",
  );
  // Browsers return null from window.open when they block a pop-up.
  await page.evaluate(() => {
    window.open = () => null;
  });
  expect(await clickAndReadWarning(edit.first())).toContain('browser restrictions');
});
