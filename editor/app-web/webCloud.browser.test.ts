/** Projects in the cloud, in a plain browser. */
import { logIn } from '@editor/account/testing/logIn';
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { answer, createCloudGame, openCloudGame, readGame } from '@editor/storage/cloud/testing/cloudPeople';
import { openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { people } from '../../services/people';
import { startServices } from '../../services/startServices';

async function saveTo(page: Page, place: string): Promise<void> {
  await waitForShortcuts(page);
  await page.keyboard.press('Control+Shift+S');
  await page.getByRole('dialog').getByRole('button', { name: place }).click();
  await answer(page, 'Save');
  await page.getByText('Project properly saved').waitFor();
}

const expectPicture = (page: Page, objectName: string) =>
  expect
    .poll(() =>
      page
        .locator(`[data-object-name="${objectName}"] img`)
        .first()
        .evaluate(({ naturalWidth }: HTMLImageElement) => naturalWidth),
    )
    .toBeGreaterThan(1);

test('pictures come along to the cloud, and from there into the browser', async () => {
  const services = await startServices();
  const site = await openEditorSite();
  onTestFinished(async () => {
    await site.close();
    await services.close();
  });
  const servers = { servicesUrl: services.url };
  const page = await openEditorPage(site, servers, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  await createCloudGame(page, 'Reef');
  await page.click('#add-new-object-button');
  await page.click('#new-object-from-scratch-tab');
  await page.getByText('Tiled sprite', { exact: true }).click();
  await page.getByRole('button', { name: 'Skip and create from scratch' }).click();
  await page.fill('#object-name', 'Logo');
  await page.getByRole('button', { name: 'Choose a file', exact: true }).last().click();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('File(s) from your device').click(),
  ]);
  await chooser.setFiles('app/www/kelvaro.png');
  await expect
    .poll(() => [...services.state.projectFiles.keys()].some((path) => path.endsWith('-kelvaro.png')))
    .toBe(true);
  await page.getByRole('button', { name: 'Apply', exact: true }).last().click();

  await saveTo(page, 'This browser');
  // The copy has its own pictures.
  services.state.projects.clear();
  services.state.projectFiles.clear();
  await page.reload();
  // The copy belongs to the same game.
  await openCloudGame(page, 'Reef');
  await expectPicture(page, 'Hero');
  // Closes the section, so that the one below is in view.
  await page.click('#global-objects');
  await expectPicture(page, 'Logo');

  await saveTo(page, 'Varnoth Cloud');
  await expectPicture(page, 'Logo');
  const { resources } = JSON.parse(readGame(services, 'Reef - Copy - Copy')).resources;
  const start = `${services.url}/files/project-resources/`;
  expect(resources.filter(({ file }: { file: string }) => !file.startsWith(start))).toEqual([]);
});
