/** Exports through the Share dialog of the whole app. */
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { playExportedGame, unzipInto } from '@editor/export/testing/playExportedGame';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DesktopEditor, openDesktopEditor } from './testing/openDesktopEditor';

vi.setConfig({ testTimeout: 360_000 });

let home: string;
let editor: DesktopEditor;
const at = (...names: string[]) => join(home, ...names);

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-export-'));
});
afterEach(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

async function openTemplate(slug: string, properties = {}): Promise<void> {
  cpSync(join('app/www/templates', slug), at('project'), { recursive: true });
  const file = at('project', `${slug}.json`);
  const project = JSON.parse(readFileSync(file, 'utf8'));
  Object.assign(project.properties, properties);
  project.resources.resources.push({ kind: 'image', name: 'Icon', file: 'preview.png' });
  writeFileSync(file, JSON.stringify(project));
  editor = await openDesktopEditor(home, file);
  await editor.page.waitForSelector('#toolbar-preview-button');
}

const html5 = ['browser', 'external-websites'];

async function launchExport(cards: string[], output: string): Promise<void> {
  const dialog = editor.page.locator('#export-dialog');
  await editor.page.getByRole('button', { name: 'Share' }).click();
  for (const card of cards) await editor.page.click(`#publish-${card}`);
  await dialog.getByRole('textbox').fill(output);
  await dialog.locator('[id^=launch-export-]').click();
}

async function closeDialog(): Promise<void> {
  const dialog = editor.page.locator('#export-dialog');
  await dialog.getByRole('button', { name: 'Close' }).last().click();
  await dialog.waitFor({ state: 'detached' });
}

async function exportGame(cards: string[], output: string): Promise<void> {
  await launchExport(cards, output);
  await editor.page.getByText(`The game is in ${output}`).waitFor();
  await closeDialog();
}

test.each(['meteor-watch', 'rooftop-robots', 'airfield-drift'])('%s plays once exported', async (slug) => {
  await openTemplate(slug);
  await exportGame(html5, at('site'));
  // Its 3D view would compete with the game.
  await editor.close();
  await playExportedGame(at('site'));
});

test('every package holds the files of its tools, and a game that plays', async () => {
  await openTemplate('cloud-hopper', {
    version: '2.3.4',
    platformSpecificAssets: {
      'desktop-icon-512': 'Icon',
      'android-icon-192': 'Icon',
      'ios-icon-1024': 'Icon',
    },
  });
  mkdirSync(at('site'));
  writeFileSync(at('site', 'notes.txt'), 'mine');
  await exportGame(html5, at('site'));
  await exportGame(['desktop', 'desktop-manual'], at('desktop'));
  await exportGame(['mobile', 'mobile-manual'], at('mobile'));
  await exportGame(['browser', 'facebook'], at('instant.zip'));
  unzipInto(at('instant.zip'), at('instant'));

  const read = (...names: string[]) => readFileSync(at(...names), 'utf8');
  expect(read('site', 'notes.txt')).toBe('mine');
  expect(JSON.parse(read('desktop', 'package.json'))).toMatchObject({
    productName: 'Cloud Hopper',
    main: 'main.js',
    version: '2.3.4',
    build: { icon: 'buildResources/icon.png' },
  });
  expect(read('mobile', 'config.xml')).toContain('<name>Cloud Hopper</name>');
  expect(read('mobile', 'config.xml')).toMatch(/version="2.3.4".*android\/icon-192.png.*ios\/icon-1024.png/s);
  for (const icon of ['desktop/buildResources/icon.png', 'mobile/res/android/icon-192.png'])
    expect(existsSync(at(icon))).toBe(true);
  expect(JSON.parse(read('instant', 'fbapp-config.json'))).toHaveProperty('instant_games');
  for (const folder of ['site', 'desktop', 'mobile/www', 'instant']) await playExportedGame(at(folder));
});

test('the command exports beside the project, without the dialog', async () => {
  await openTemplate('blank-2d');
  await editor.page.keyboard.press('Control+p');
  await editor.page.getByRole('dialog').locator('input').fill('Export HTML5');
  await editor.page.getByText('(external websites)').click();
  await editor.page.getByText(`The game is in ${at('project', 'build')}`).waitFor();
  expect(existsSync(at('project', 'build', 'index.html'))).toBe(true);
});

test('an export that fails says why, and is never done', async () => {
  await openTemplate('cloud-hopper');
  const expectFailure = async (output: string, reason: string) => {
    await launchExport(html5, output);
    // Message boxes of a headless app go to its log.
    await expect.poll(() => editor.readLog()).toContain(reason);
    expect(await editor.page.getByText('Done!').count()).toBe(0);
    await closeDialog();
  };

  writeFileSync(at('file'), '');
  await expectFailure(at('file', 'site'), 'Check that the output folder is accessible');
  await expectFailure(at('project'), "can't be exported into the folder of its project");
  if (existsSync('/dev/full')) {
    mkdirSync(at('full'));
    symlinkSync('/dev/full', at('full', 'data.js'));
    await expectFailure(at('full'), 'the disk is full');
  }
  const { file } = JSON.parse(readFileSync(at('project', 'cloud-hopper.json'), 'utf8')).resources
    .resources[0];
  rmSync(at('project', file));
  await expectFailure(at('site'), `- ${at('project', file)}`);
});
