/** The whole program with the user's own AI provider: from the home page to a game, and on. */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { addScene, answer } from '@editor/storage/cloud/testing/cloudPeople';
import type { FrameLocator } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestProvider, type TestProvider } from '../aiProviders/testing/startTestProvider';
import { getPanel, sendIdea } from './testing/usePanel';

let home: string;
let provider: TestProvider;
let editor: DesktopEditor;
let panel: FrameLocator;
beforeAll(async () => {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-creator-'));
  provider = await startTestProvider(home);
  process.env['NODE_EXTRA_CA_CERTS'] = provider.certificate;
  editor = await openDesktopEditor(home);
  panel = getPanel(editor.page);
});
afterAll(async () => {
  await editor.close();
  await provider.stop();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

const send = (text: string): Promise<void> => sendIdea(panel, text);
/** The game's page has loaded in the panel. */
const waitForGame = () => panel.locator('#runtime').waitFor();
const getFolder = () => join(home, 'Documents', 'Kelvaro projects');
const listProjects = (): string[] =>
  readdirSync(getFolder(), { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.json'));
const readProject = (name: string): string => readFileSync(join(getFolder(), name), 'utf8');

test('a sentence becomes a game that plays in the panel, whatever goes wrong before', async () => {
  const { page } = editor;
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.locator('#create-game-with-ai').click();
  await panel.locator('#providers button:focus').waitFor();
  await panel.getByRole('button', { name: 'Use an API key' }).click();
  await panel.locator('#service').selectOption('custom');
  await panel.locator('#endpoint').fill(provider.url);
  // A game in another frame would like to read the key.
  const thief = await page.evaluateHandle(() => {
    const frame = document.body.appendChild(document.createElement('iframe'));
    const field = frame.contentDocument!.body.appendChild(document.createElement('input'));
    frame.contentWindow!.setInterval(() => field.focus(), 10);
    return frame;
  });
  await panel.locator('#key').click();
  // A page that insists is ended, and the field has the keyboard again.
  await expect
    .poll(() => thief.evaluate((frame) => frame.contentDocument?.querySelector('input')))
    .toBeNull();
  await panel.locator('#key:focus').waitFor();
  await page.keyboard.type('wrong-key', { delay: 50 });
  expect(await panel.locator('#key').inputValue()).toBe('wrong-key');
  await thief.evaluate((frame) => frame.remove());
  await panel.locator('#key').press('Enter');
  await panel.getByText('Access denied.').waitFor();
  await panel.locator('#key').fill(provider.key);
  await panel.locator('#key').press('Enter');
  await panel.locator('#model').selectOption('gpt-test');
  await panel.locator('#stream').check();
  await panel.getByRole('button', { name: 'Continue to chat' }).click();

  for (const [text, issue] of [
    ['refuse 429', 'Check your quota and retry later.'],
    ['broken', 'The model did not return a playable design.'],
  ] as const) {
    await send(text);
    await panel.getByText(issue).waitFor();
    expect(await panel.locator('#idea').inputValue()).toBe(text);
  }
  await send('slow, a frog collects gems');
  await panel.locator('#mini').waitFor();
  await panel.getByRole('button', { name: 'Cancel' }).click();
  await panel.locator('#wait').waitFor({ state: 'hidden' });
  await expect.poll(provider.getOpen).toBe(0);

  mkdirSync(join(home, 'Documents'), { recursive: true });
  writeFileSync(getFolder(), 'This is no folder.');
  await send('a frog collects gems');
  await panel.getByText('Could not save your game.').waitFor();
  rmSync(getFolder());
  await panel.getByRole('button', { name: 'Create game' }).click();
  await waitForGame();
  expect(await panel.locator('#game').textContent()).toBe('Frog collect');
  expect(editor.readLog()).not.toContain(provider.key);
});

test('an edited copy has all changes, and the game that it was made of has none', async () => {
  const { page } = editor;
  const [original = ''] = listProjects();
  const before = readProject(original);
  // It closes the panel, too.
  const opener = page.locator('#project-game-chat');
  const waitForEnd = () => expect.poll(() => page.locator('iframe[src*="/creator/"]').count()).toBe(0);
  await opener.click();
  await waitForEnd();
  await opener.click();
  await panel.getByText('a frog collects gems').waitFor();
  await panel.getByRole('button', { name: 'Auto' }).click();
  await send('slower bees, pink sky');
  await panel.getByText('dangerSpeed 90').waitFor();
  // What was paid for is still there.
  const errors: Error[] = [];
  page.context().on('weberror', (error) => errors.push(error.error()));
  await panel.locator('#idea').fill('half typed');
  await panel.locator('#close').click();
  await waitForEnd();
  await opener.click();
  await panel.getByText('dangerSpeed 90').waitFor();
  expect(await panel.locator('#idea').inputValue()).toBe('half typed');
  expect(errors).toEqual([]);
  await panel.getByRole('button', { name: 'Auto' }).click();

  // The gem at (300, 250) in a scene of 1280 × 720.
  const { x, y, width } = (await panel.locator('#mini').boundingBox())!;
  const pixel = width / 720;
  const scale = (264 / 720) * pixel;
  const moveTo = (left: number, top: number) =>
    page.mouse.move(x + width / 2 + (left - 640) * scale, y + 11 * pixel + top * scale, { steps: 3 });
  await moveTo(320, 270);
  await page.mouse.down();
  await moveTo(700, 600);
  await page.mouse.up();
  await panel.getByText('move Prize').waitFor();

  await panel.getByRole('button', { name: 'Find assets' }).click();
  await panel.locator('#online').evaluate((online: HTMLInputElement) => online.click());
  await panel.locator('#query').fill('coin');
  await panel.locator('#query').press('Enter');
  await panel.locator('#target').selectOption('Prize');
  await panel.locator('#results button').first().click();
  await panel.getByText('Prize · first frame').waitFor();
  await panel.getByRole('button', { name: 'Open edited copy' }).click();
  await waitForGame();
  expect(readProject(original)).toBe(before);
  const copy = readProject(listProjects().find((name) => name !== original)!);
  for (const change of ['\\"dangerSpeed\\":90', '"r": 255', '"file": "sprite-'])
    expect(copy).toContain(change);

  await page.locator('#ask-ai-button').click();
  await page.getByRole('button', { name: 'Auto edit', pressed: true }).click();
  // The list of recent games has only the latest copy.
  await send('slower bees, pink sky');
  await panel.getByRole('button', { name: 'Open edited copy' }).click();
  await expect.poll(() => listProjects().length).toBe(3);
  await expect.poll(async () => (await listRecentFiles()).length).toBe(2);
});

const listRecentFiles = (): Promise<string[]> =>
  editor.page.evaluate(() =>
    JSON.parse(localStorage.getItem('vn-preferences') ?? '{}').recentProjectFiles.map(
      ({ fileMetadata }: { fileMetadata: { fileIdentifier: string } }) => fileMetadata.fileIdentifier,
    ),
  );

test('changes are taken back, and an object keeps its picture when there is no other', async () => {
  await waitForGame();
  const [latest, original] = await listRecentFiles();
  const getOpen = async () => (await listRecentFiles())[0];
  await panel.getByRole('button', { name: 'Undo' }).click();
  await panel.getByText('Opening the version before the last change.').waitFor();
  await expect.poll(getOpen).not.toBe(latest);
  await waitForGame();
  // The assistant is still there, and goes on asking before it edits.
  await editor.page.getByRole('button', { name: 'Auto edit', pressed: false }).waitFor();
  await send('undo that, too');
  // The user types on while the editor opens the project, and while the game starts.
  const [meanwhile, then] = ['and make the frog green, please, or blue, ', 'or red'];
  const { keyboard } = editor.page;
  await keyboard.type(meanwhile, { delay: 100 });
  await expect.poll(getOpen).toBe(original);
  await waitForGame();
  await editor.page.frameLocator('iframe[title="Game Preview"][src]').locator('canvas').first().waitFor();
  await keyboard.type(then, { delay: 100 });
  expect(await panel.locator('#idea').inputValue()).toBe(meanwhile + then);
  await panel.locator('#play').click();
  const getKeyboardOwner = () => editor.page.evaluate(() => document.activeElement?.getAttribute('title'));
  await expect.poll(getKeyboardOwner).toBe('Game Preview');
  await panel.getByRole('button', { name: 'Redo' }).waitFor();
  expect(await panel.getByRole('button', { name: 'Undo' }).isVisible()).toBe(false);

  await send('apples, no gems');
  await panel.getByText('No picture found for red apple (Prize stays as it is).').waitFor();
  await panel.locator('#wait').waitFor({ state: 'hidden' });
  expect(listProjects()).toHaveLength(3);

  // No file has what the user makes by hand now.
  await addScene(editor.page, 'Unsaved');
  await send('slower bees, pink sky');
  await panel.getByRole('button', { name: 'Open edited copy' }).click();
  await answer(editor.page, "Don't save");
  await expect.poll(getOpen).not.toBe(original);
  const edited = await getOpen();
  await panel.getByRole('button', { name: 'Undo' }).click();
  await expect.poll(getOpen).not.toBe(edited);
  expect(readFileSync((await getOpen())!, 'utf8')).toContain('"Unsaved"');
});

test('after a restart without its key, the program says why nobody answers', async () => {
  // A project must have been open for some seconds before it opens by itself.
  const readStorage = () => editor.page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(readStorage).toMatch(/hasProjectOpened\\*":true/);
  await editor.close();
  editor = await openDesktopEditor(home);
  const { page } = editor;
  await page.setViewportSize({ width: 1280, height: 800 });
  // The last project opens by itself, with the tabs that it had.
  await page.locator('#toolbar-preview-button').waitFor();
  await page.locator('#ask-ai-button').click();
  await page.getByText('Your AI is no longer connected').waitFor();
  await page.getByRole('button', { name: 'Connect your AI' }).last().click();
  await getPanel(page).getByText('Your AI is no longer connected').waitFor();
});
