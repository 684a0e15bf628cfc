/** Exports through the Share dialog of the whole app. */
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { playExportedGame, unzipInto } from '@editor/export/testing/playExportedGame';
import { beforeAll, describe, expect, test } from 'vitest';
import { copyTemplate, openProject } from './testing/openProject';
import { shareProgram } from './testing/shareProgram';
import { runPaletteCommand } from './testing/visitEditors';

const open = shareProgram(openProject);
let editor: Awaited<ReturnType<typeof open>>;
/**
 * Looks up the editor when it is called, so it works only once a test or beforeAll has opened one.
 */
const at = (...names: string[]) => join(editor.home, ...names);

const html5 = ['browser', 'external-websites'];

/**
 * Returns as soon as the export is launched, so that callers can wait for a question or a failure
 * as well as for success. The cards are clicked in turn, the kind of target first and then the way
 * to publish, as in html5.
 */
async function launchExport(cards: string[], output: string): Promise<void> {
  const dialog = editor.page.locator('#export-dialog');
  await editor.page.getByRole('button', { name: 'Share' }).click();
  for (const card of cards) await editor.page.click(`#publish-${card}`);
  await dialog.getByRole('textbox').fill(output);
  await dialog.locator('[id^=launch-export-]').click();
}

/**
 * Waits until the dialog is gone, so that the next launch doesn't find the old one.
 */
async function closeDialog(): Promise<void> {
  const dialog = editor.page.locator('#export-dialog');
  await dialog.getByRole('button', { name: 'Close' }).last().click();
  await dialog.waitFor({ state: 'detached' });
}

/**
 * The message names the folder, so the message of an export to another folder doesn't count.
 */
async function finishExport(output: string): Promise<void> {
  await editor.page.getByText(`The game is in ${output}`).waitFor();
  await closeDialog();
}

async function exportGame(cards: string[], output: string): Promise<void> {
  await launchExport(cards, output);
  await finishExport(output);
}

// The slug names both the template that is copied and the folder that gets the export.
test.each(['cloud-hopper', 'rooftop-robots', 'airfield-drift'])('%s plays once exported', async (slug) => {
  editor = await open(copyTemplate(slug));
  await exportGame(html5, at(slug));
  await playExportedGame(at(slug));
});

// The smallest game, since it is exported and played four times.
describe('in one session', () => {
  // The tests below share this project and run in the order in which they stand. The version and
  // the icon set here come back in the checks of the packages.
  beforeAll(async () => {
    const write = copyTemplate('meteor-watch', ({ properties, resources }) => {
      resources.resources.push({ kind: 'image', name: 'Icon', file: 'preview.png' });
      properties.version = '2.3.4';
      properties.platformSpecificAssets = {
        'desktop-icon-512': 'Icon',
        'android-icon-192': 'Icon',
        'ios-icon-1024': 'Icon',
      };
    });
    editor = await open(write);
  });

  // First: later it would use the folder of the last export.
  test('the command exports beside the project, without the dialog', async () => {
    await runPaletteCommand('Export HTML5 (external websites)')(editor.page);
    await editor.page.getByText(`The game is in ${at('game', 'build')}`).waitFor();
    expect(existsSync(at('game', 'build', 'index.html'))).toBe(true);
    await editor.page.keyboard.press('Escape');
    await editor.page.getByText('Done!').waitFor({ state: 'detached' });
  });

  test('every package holds the files of its tools, and a game that plays', async () => {
    const read = (...names: string[]) => readFileSync(at(...names), 'utf8');
    mkdirSync(at('site'));
    // Two files of the user: an export has no notes.txt, so that one must survive, while
    // index.html has the name of a file that the export writes, and so leads to the question.
    writeFileSync(at('site', 'notes.txt'), 'mine');
    writeFileSync(at('site', 'index.html'), 'mine');
    await launchExport(html5, at('site'));
    await editor.page.getByText(at('site', 'index.html')).waitFor();
    // The question comes before this file is touched: it still has the user's text.
    expect(read('site', 'index.html')).toBe('mine');
    await editor.page.getByRole('button', { name: 'Replace them' }).click();
    await finishExport(at('site'));
    // Only files that are no part of an export lead to a question.
    await exportGame(html5, at('site'));
    await exportGame(['desktop', 'desktop-manual'], at('desktop'));
    await exportGame(['mobile', 'mobile-manual'], at('mobile'));
    await exportGame(['browser', 'facebook'], at('instant.zip'));
    // The export for Facebook is a single archive, so it is unpacked before its files can be read
    // and played.
    unzipInto(at('instant.zip'), at('instant'));

    expect(read('site', 'notes.txt')).toBe('mine');
    // toMatchObject compares these properties alone, so the package may have others.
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
    // The mobile package keeps its game in the subfolder www, beside config.xml.
    for (const folder of ['site', 'desktop', 'mobile/www', 'instant']) await playExportedGame(at(folder));
  });

  // Last, since it damages the project.
  test('an export that fails says why, and is never done', async () => {
    // Each caller expects a different reason, so that a text left in the log by the failure before
    // can't satisfy the poll.
    const expectFailure = async (output: string, reason: string) => {
      await launchExport(html5, output);
      // Message boxes of a headless app go to its log.
      await expect.poll(() => editor.readLog()).toContain(reason);
      expect(await editor.page.getByText('Done!').count()).toBe(0);
      await closeDialog();
    };

    // A plain file where the path needs a folder: file/site can't be created below it.
    writeFileSync(at('file'), '');
    await expectFailure(at('file', 'site'), 'Check that the output folder is accessible');
    await expectFailure(at('game'), "can't be exported into the folder of its project");
    const { file } = editor.readProject().resources.resources[0];
    // The project still lists the resource whose file is deleted here, so the export has to name
    // the path that it misses.
    rmSync(at('game', file));
    await expectFailure(at('incomplete'), `- ${at('game', file)}`);
  });
});
