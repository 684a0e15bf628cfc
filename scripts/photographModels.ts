/**
 * Takes the pictures that the local store shows of the starter templates' 3D models: `node scripts/photographModels.mjs`.
 * They are kept in the repository: run it after a change of the models.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { chromium } from 'playwright-core';
import { rolldown } from 'rolldown';
import { packs, templatesFolder } from '../services/catalogue/packs';

const target = 'services/catalogue/modelPictures';

/** The editor's own photographer, as a script for a page. */
async function bundlePhotographer(): Promise<string> {
  const bundle = await rolldown({
    input: 'scripts/photographInPage.ts',
    tsconfig: 'tsconfig.json',
    platform: 'browser',
  });
  const { output } = await bundle.generate({ format: 'iife', codeSplitting: false });
  await bundle.close();
  return output[0].code;
}

const browser = await chromium.launch({
  executablePath: process.env['KELVARO_BROWSER'],
  args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
});
try {
  const page = await browser.newPage();
  await page.addScriptTag({ content: await bundlePhotographer() });
  rmSync(target, { recursive: true, force: true });
  for (const { slug } of packs) {
    const folder = join(templatesFolder, slug, 'assets/models');
    for (const file of readdirSync(join(templatesFolder, slug, 'assets')).includes('models')
      ? readdirSync(folder)
      : []) {
      const model = readFileSync(join(folder, file)).toString('base64');
      const picture = await page.evaluate((content) => globalThis.photographModel(content), model);
      mkdirSync(join(target, slug), { recursive: true });
      writeFileSync(join(target, slug, `${basename(file, '.glb')}.png`), Buffer.from(picture, 'base64'));
    }
  }
} finally {
  await browser.close();
}
