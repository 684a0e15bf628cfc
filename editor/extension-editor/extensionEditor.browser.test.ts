/*
 * Drives the desktop editor through Playwright against a small project written to a temporary
 * folder, and checks the outcome in the editor's page, in the saved file and in the title of the
 * running game. The setup opens the project, starts one preview and opens the Kit extension. The
 * tests then share that editor, that game and each other's edits, so they have to run in order:
 * the second and third look for the function name Title, which the first one gives.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { instruction, standardEvent } from '@core/events/generators/records';
import { event } from '@core/testing/writeEvents';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';

/**
 * A fresh folder for each run, so nothing left by an earlier run can affect the project or the
 * editor.
 */
const home = mkdtempSync(join(tmpdir(), 'kelvaro-extension-editor-'));
let editor: DesktopEditor;
let page: Page;
let game: Page;

const run = (type: string, ...parameters: string[]) => standardEvent([], [instruction(type, ...parameters)]);

/**
 * Copies the property to the Y position of its object, which makes Life readable as the second
 * number of the title: 10 until something sets it.
 */
const health = {
  name: 'Health',
  propertyDescriptors: [{ name: 'Life', label: 'Life', type: 'Number', value: '10' }],
  eventsFunctions: [
    {
      name: 'doStepPreEvents',
      functionType: 'Action',
      parameters: [
        { name: 'Object', type: 'object' },
        { name: 'Behavior', type: 'behavior', extraInfo: 'Kit::Health' },
      ],
      events: [run('SetY', 'Object', '=', 'Life')],
    },
  ],
};

/**
 * The default variant and Fancy differ only in this text, so the last word of the title tells
 * which variant the game used.
 */
const buttonContent = (text: string) => ({
  objects: [{ name: 'Label', type: 'TextObject::Text', content: { text } }],
  layers: [{ name: '' }],
  instances: [{ name: 'Label' }],
});
const button = {
  name: 'Button',
  defaultVariant: buttonContent('plain'),
  variants: [{ name: 'Fancy', ...buttonContent('fancy') }],
  eventsFunctions: [
    {
      name: 'Caption',
      functionType: 'Expression',
      expressionType: { type: 'string' },
      parameters: [{ name: 'Object', type: 'object', extraInfo: 'Kit::Button' }],
      events: [run('SetReturnString', '', 'Label.Text::Value()')],
    },
  ],
};

/** The game shows its state in the title of its page. Its calls of the getter and the setter don't work yet. */
function writeProject(): string {
  const inlineCode = [
    "const [{ x, y }] = runtimeScene.getObjects('Hero');",
    "document.title = [x, y, runtimeScene.getVariables().get('Caption').getAsString()].join(' ');",
  ];
  // The events run from top to bottom, so the script that writes the title comes last and sees the
  // values set above it. Once the accessors exist, Life is set to 30 and X to 30 + 1 = 31. The
  // string variable Caption only shares its name with the function of the button.
  const level = {
    name: 'Level',
    layers: [{ name: '' }],
    variables: [{ name: 'Caption', type: 'string', value: '' }],
    objects: [
      { name: 'Hero', type: 'Sprite', behaviors: [{ name: 'Health', type: 'Kit::Health' }] },
      { name: 'Start', type: 'Kit::Button', variant: 'Fancy' },
    ],
    instances: [{ name: 'Hero' }, { name: 'Start' }],
    events: [
      run('Kit::Health::SetLife', 'Hero', 'Health', '=', '30', ''),
      run('SetX', 'Hero', '=', 'Hero.Health::Life() + 1'),
      run('SetStringVariable', 'Caption', '=', 'Start.Caption()'),
      event('jsCode', [], [], { inlineCode }),
    ],
  };
  const kit = { name: 'Kit', eventsBasedBehaviors: [health], eventsBasedObjects: [button] };
  mkdirSync(join(home, 'game'));
  const file = join(home, 'game', 'game.json');
  const project = {
    vnVersion: '5.6.287',
    properties: { name: 'Game' },
    layouts: [level],
    eventsFunctionsExtensions: [kit],
  };
  writeFileSync(file, JSON.stringify(project));
  return file;
}

const getRow = (name: string) => page.getByRole('treeitem', { name, exact: true }).filter({ visible: true });

/**
 * Takes the last match because a property and its generated getter can both be shown as Life.
 */
async function chooseInMenu(rowName: string, entry: string): Promise<void> {
  await getRow(rowName).last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

/**
 * Waiting for the new name keeps the next step from acting on a list that still shows the old one.
 * The new name must be unique among the visible rows, since waitFor rejects several matches.
 */
async function rename(rowName: string, newName: string): Promise<void> {
  await chooseInMenu(rowName, 'Rename');
  await page.getByLabel('New name').fill(newName);
  await page.keyboard.press('Enter');
  await getRow(newName).waitFor();
}

/**
 * Presses the preview button while the game is already running, then polls, because the title
 * changes only after the update has arrived and a frame has run.
 */
async function expectAfterUpdate(title: string): Promise<void> {
  await page.click('#toolbar-preview-button');
  await expect.poll(() => game.title()).toBe(title);
}

beforeAll(async () => {
  editor = await openDesktopEditor(home, writeProject());
  page = editor.page;
  await page.click('#tab-layout-events-Level-button');
  // The scene must first show that the setter is missing, which proves that the accessors don't
  // exist before the test generates them.
  await page.locator('.instruction-missing').waitFor();
  await page.click('#toolbar-preview-button');
  game = await editor.waitForPage((each) => each.url().startsWith('http://play-'));
  await page.click('#main-toolbar-project-manager-button');
  await getRow('Kit').dblclick();
});
// The editor is closed before its folder is deleted. The retries cover files that stay locked for
// a moment afterwards.
afterAll(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

test('a generated getter and setter reach the running game, which plays as before after renames and a change of type', async () => {
  // Without a getter the sum is 0 + 1, Y is the default Life of 10, and the text comes from the
  // Fancy variant.
  await expect.poll(() => game.title()).toBe('1 10 fancy');
  await getRow('Health').click();
  await chooseInMenu('Life', 'Generate expression and action');
  await getRow('SetLife').waitFor();
  await expectAfterUpdate('31 30 fancy');

  // The property, then its getter.
  await rename('Life', 'Points');
  await page.getByRole('group', { name: 'Points' }).getByLabel('Type').selectOption('String');
  await rename('Life', 'Energy');
  await rename('Caption', 'Title');
  await getRow('doStepPreEvents').click();
  // Finding Points here also shows that the instruction followed the renaming of the property.
  await page.locator('.instruction-parameter:visible', { hasText: 'Points' }).last().click();
  await page.getByRole('textbox').and(page.locator(':focus')).fill('Points * 2');
  await page.keyboard.press('Enter');
  // X still reads 30 + 1 through the renamed getter, while Y is now 30 * 2. The text shows that
  // the scene's call followed the function from Caption to Title.
  await expectAfterUpdate('31 60 fancy');
});

test('a change of type that breaks a scene is reported, and the scene shows the sentence of the setter', async () => {
  await getRow('Title').click();
  await page.getByLabel('Function type').selectOption({ label: 'Action' });
  // The s flag lets the pattern match across the lines of the dialog.
  await expect.poll(() => page.getByRole('dialog').innerText()).toMatch(/need fixing.*Level/s);
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();

  await page.click('#tab-layout-events-Level-button');
  await expect.poll(() => page.locator('.event-row:visible').first().innerText()).toMatch(/life of\s+Hero/);
});

test('a field keeps the focus when its text is saved, and an undo without the focus is saved too', async () => {
  await page.getByRole('tab', { name: 'Kit' }).click();
  await getRow('Title').click();
  // The closing quote is part of the search, so a file that holds "Fresh paint" doesn't pass for
  // "Fresh".
  const expectSaved = async (fullName: string) => {
    await page.click('#toolbar-save-button');
    await expect
      .poll(() => readFileSync(join(home, 'game', 'game.json'), 'utf8'))
      .toContain(`"fullName": "${fullName}"`);
  };
  await page.getByLabel('Full name').fill('Fresh');
  await expectSaved('Fresh');
  // Types into whatever has the focus, so the text only arrives if saving left the focus in the
  // field.
  await page.keyboard.insertText(' paint');
  await expectSaved('Fresh paint');
  // Takes the focus out of the field, so that the undo isn't handled by the text box itself.
  await page.getByTitle('Function Configuration').click();
  await page.keyboard.press('Control+z');
  await expectSaved('Fresh');
});
