/** Exports through the Share dialog of the whole app. */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { playExportedGame, unzipInto } from '@editor/export/testing/playExportedGame';
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { type DesktopEditor, openDesktopEditor } from './testing/openDesktopEditor';
import { runPaletteCommand } from './testing/visitEditors';

let home: string;
let editor: DesktopEditor;
const at = (...names: string[]) => join(home, ...names);

async function openTemplate(slug: string, properties = {}): Promise<void> {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-export-'));
  cpSync(join('app/www/templates', slug), at('project'), { recursive: true });
  const file = at('project', `${slug}.json`);
  const project = JSON.parse(readFileSync(file, 'utf8'));
  Object.assign(project.properties, properties);
  project.resources.resources.push({ kind: 'image', name: 'Icon', file: 'preview.png' });
  writeFileSync(file, JSON.stringify(project));
  editor = await openDesktopEditor(home, file);
}

async function cleanUp(): Promise<void> {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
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

async function finishExport(output: string): Promise<void> {
  await editor.page.getByText(`The game is in ${output}`).waitFor();
  await closeDialog();
}

async function exportGame(cards: string[], output: string): Promise<void> {
  await launchExport(cards, output);
  await finishExport(output);
}

test.each(['cloud-hopper', 'rooftop-robots', 'airfield-drift'])('%s plays once exported', async (slug) => {
  await openTemplate(slug);
  onTestFinished(cleanUp);
  await exportGame(html5, at('site'));
  await playExportedGame(at('site'));
});

// The smallest game, since it is exported and played four times.
describe('in one session', () => {
  beforeAll(() =>
    openTemplate('meteor-watch', {
      version: '2.3.4',
      platformSpecificAssets: {
        'desktop-icon-512': 'Icon',
        'android-icon-192': 'Icon',
        'ios-icon-1024': 'Icon',
      },
    }),
  );
  afterAll(cleanUp);

  // First: later it would use the folder of the last export.
  test('the command exports beside the project, without the dialog', async () => {
    await runPaletteCommand('Export HTML5 (external websites)')(editor.page);
    await editor.page.getByText(`The game is in ${at('project', 'build')}`).waitFor();
    expect(existsSync(at('project', 'build', 'index.html'))).toBe(true);
    await editor.page.keyboard.press('Escape');
    await editor.page.getByText('Done!').waitFor({ state: 'detached' });
  });

  test('every package holds the files of its tools, and a game that plays', async () => {
    const read = (...names: string[]) => readFileSync(at(...names), 'utf8');
    mkdirSync(at('site'));
    writeFileSync(at('site', 'notes.txt'), 'mine');
    writeFileSync(at('site', 'index.html'), 'mine');
    await launchExport(html5, at('site'));
    await editor.page.getByText(at('site', 'index.html')).waitFor();
    expect(read('site', 'index.html')).toBe('mine');
    await editor.page.getByRole('button', { name: 'Replace them' }).click();
    await finishExport(at('site'));
    // Only files that are no part of an export lead to a question.
    await exportGame(html5, at('site'));
    await exportGame(['desktop', 'desktop-manual'], at('desktop'));
    await exportGame(['mobile', 'mobile-manual'], at('mobile'));
    await exportGame(['browser', 'facebook'], at('instant.zip'));
    unzipInto(at('instant.zip'), at('instant'));

    expect(read('site', 'notes.txt')).toBe('mine');
    expect(JSON.parse(read('desktop', 'package.json'))).toMatchObject({
      productName: 'Meteor Watch',
      main: 'main.js',
      version: '2.3.4',
      build: { icon: 'buildResources/icon.png' },
    });
    expect(read('mobile', 'config.xml')).toContain('<name>Meteor Watch</name>');
    expect(read('mobile', 'config.xml')).toMatch(
      /version="2.3.4".*android\/icon-192.png.*ios\/icon-1024.png/s,
    );
    for (const icon of ['desktop/buildResources/icon.png', 'mobile/res/android/icon-192.png'])
      expect(existsSync(at(icon))).toBe(true);
    expect(JSON.parse(read('instant', 'fbapp-config.json'))).toHaveProperty('instant_games');
    for (const folder of ['site', 'desktop', 'mobile/www', 'instant']) await playExportedGame(at(folder));
  });

  // Last, since it damages the project.
  test('an export that fails says why, and is never done', async () => {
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
    const { file } = JSON.parse(readFileSync(at('project', 'meteor-watch.json'), 'utf8')).resources
      .resources[0];
    rmSync(at('project', file));
    await expectFailure(at('incomplete'), `- ${at('project', file)}`);
  });
});
