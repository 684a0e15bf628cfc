import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { waitFor } from '@editor/app-desktop/testing/openDesktopEditor';
import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { addScene, openAs, readScenes } from '@editor/storage/cloud/testing/cloudPeople';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startTestProvider, type TestProvider } from '../../app/aiProviders/testing/startTestProvider';
import type { ToolChat } from '../../app/aiProviders/testing/toolChats';
import { people } from '../../services/people';
import { startServices } from '../../services/startServices';
import {
  connectProvider,
  type OpenedGame,
  openChat,
  openGame,
  projectUuid,
  sendMessage,
} from './testing/openGame';

let certificates: string;
let provider: TestProvider;
beforeAll(async () => {
  certificates = mkdtempSync(join(tmpdir(), 'certificate-'));
  provider = await startTestProvider(certificates);
  vi.stubEnv('NODE_EXTRA_CA_CERTS', provider.certificate);
});
beforeEach(() => {
  provider.chats.length = 0;
});
afterAll(async () => {
  await provider.stop();
  vi.unstubAllEnvs();
  rmSync(certificates, { recursive: true, force: true });
});

/** The provider stays connected until the program ends. */
const openConnectedGame = shareProgram(async () => {
  const opened = await openGame();
  await connectProvider(opened.page, provider);
  return opened;
});
let game: OpenedGame;

const hasResults = ({ messages }: ToolChat): boolean => messages.at(-1)?.role === 'tool';
const levelScope = { type: 'scene', scene_name: 'Level' };

async function save({ page }: OpenedGame): Promise<void> {
  await page.getByText('Project properly saved').waitFor({ state: 'detached' });
  await page.keyboard.press('Control+s');
  await page.getByText('Project properly saved').waitFor();
}

/** Later saves only differ by what was changed: the first one adds how the scene editor shows its scene. */
async function saveWithView(opened: OpenedGame): Promise<void> {
  await opened.page.locator('#scene-editor:visible').waitFor();
  for (const _ of [1, 2]) await save(opened);
}

const readLevel = (opened: OpenedGame): { instances: unknown[] } => JSON.parse(opened.readSaved()).layouts[0];

/** A page follows what other windows store. */
const setPreference = (page: Page, name: string, value: unknown): Promise<void> =>
  page.evaluate(
    ([name, value]) => {
      const key = 'vn-preferences';
      const stored = JSON.parse(localStorage.getItem(key) ?? '{}');
      localStorage.setItem(key, JSON.stringify({ ...stored, [name]: value }));
      window.dispatchEvent(new StorageEvent('storage', { key }));
    },
    [name, value] as const,
  );

/** Opens the game, and waits for the answer to a first message. */
async function beginChat(message: string, answer: string): Promise<Page> {
  game = await openConnectedGame();
  const { page } = game;
  await openChat(page);
  await sendMessage(page, message);
  await page.getByText(answer).waitFor();
  return page;
}

/** Opens a chat of the history. */
async function openFormerChat(page: Page, title: string): Promise<void> {
  await openChat(page);
  await page.getByRole('button', { name: 'Show the chats' }).click();
  await page.getByText(title).first().click();
}

test('the assistant changes the game, undo takes it back, and all is there after a restart', async () => {
  provider.script = (chat) =>
    hasResults(chat)
      ? { content: 'The boss waits for you.' }
      : {
          content: 'On it.',
          calls: [
            ['create_or_update_plan', { tasks: [{ id: 'a', title: 'Add the boss', status: 'in_progress' }] }],
            ['create_scene', { scene_name: 'Boss' }],
            [
              'create_or_replace_object',
              { scope: levelScope, object_name: 'Hero', object_type: 'PrimitiveDrawing::Drawer' },
            ],
            [
              'put_2d_instances',
              {
                scope: levelScope,
                object_name: 'Hero',
                layer_name: 'base',
                brush_kind: 'point',
                brush_position: '10,20',
              },
            ],
          ],
        };
  const page = await beginChat('Add a boss scene', 'The boss waits for you.');
  await page.getByRole('tab', { name: 'Boss', exact: true }).waitFor();

  await page.getByRole('tab', { name: 'Level', exact: true }).click();
  await page.locator('[role=tabpanel]:visible').getByTitle('Hero', { exact: true }).waitFor();
  await save(game);
  expect(readLevel(game).instances).toHaveLength(1);
  await page.getByRole('button', { name: 'Undo the last changes' }).click();
  await save(game);
  expect(readLevel(game).instances).toHaveLength(0);

  await game.restart();
  await connectProvider(game.page, provider);
  await openFormerChat(game.page, 'Add a boss scene');
  await game.page.getByText('The boss waits for you.').waitFor();
  await game.page.getByRole('tab', { name: 'Boss', exact: true }).waitFor();
  expect(provider.problems).toEqual([]);
  expect(provider.chats.filter(({ tools }) => tools.length > 0)).toHaveLength(2);
});

test('edits wait for the user, and nothing goes on after a refusal or in a program that was killed', async () => {
  game = await openConnectedGame();
  await setPreference(game.page, 'automaticallyApplyAiRequestEditsByProjectId', { [projectUuid]: false });
  await openChat(game.page);
  await saveWithView(game);
  const before = game.readSaved();
  provider.script = () => ({
    content: 'On it.\n\n'.repeat(60),
    calls: [['create_scene', { scene_name: 'Boss' }]],
  });
  await sendMessage(game.page, 'Ask me first');
  const refuse = game.page.getByRole('button', { name: "Don't apply" });
  await refuse.waitFor();
  const scrollUp = (button: Element) => {
    const view = button.closest('[style*="overflow-y: scroll"]')!;
    view.scrollTop = 0;
    const { x, y } = button.getBoundingClientRect();
    const isInView = button.contains(document.elementFromPoint(x + 5, y + 5));
    return { isLong: view.scrollHeight > 2 * view.clientHeight, isInView };
  };
  // The text above may still be drawn.
  await expect.poll(() => refuse.evaluate(scrollUp)).toEqual({ isLong: true, isInView: true });
  await refuse.click();

  provider.script = () => ({ content: 'Then not.' });
  await sendMessage(game.page, 'Leave it');
  await game.page.getByText('Then not.').waitFor();
  await save(game);
  expect(game.readSaved()).toBe(before);

  provider.script = () => 'no answer';
  await sendMessage(game.page, 'Take your time');
  await expect.poll(provider.getOpen).toBe(1);
  game.program.kill('SIGKILL');
  await expect.poll(provider.getOpen).toBe(0);
  const count = provider.chats.length;
  provider.script = () => ({ content: 'I am back.', calls: [['create_scene', { scene_name: 'Boss' }]] });
  await game.restart();
  await connectProvider(game.page, provider);
  await openFormerChat(game.page, 'Ask me first');
  await game.page.getByText('Take your time').waitFor();
  await game.page.getByRole('button', { name: 'Stop' }).waitFor({ state: 'detached' });
  expect(provider.chats).toHaveLength(count);
  expect(provider.problems).toEqual([]);
});

test('a game that begins on the home page gets an attached picture, and a script ends when the user stops it', async () => {
  const findAttachment = (chat: ToolChat) =>
    /attachment id \\"([\w-]+)/.exec(JSON.stringify(chat.messages))?.[1];
  provider.script = (chat) => {
    if (!hasResults(chat))
      return {
        content: '',
        calls: [['initialize_project', { project_name: 'Maze', template_slug: 'empty' }]],
      };
    if (JSON.stringify(chat.messages).includes('Added the image')) return { content: 'Your maze is ready.' };
    const added_resources = [{ attachment_id: findAttachment(chat) }];
    const call = {
      name: 'change_project_properties_resources',
      arguments_json: JSON.stringify({ added_resources }),
    };
    return { content: '', calls: [['call_tool', call]] };
  };
  game = await openConnectedGame();
  const { page, folder } = game;
  await runPaletteCommand('Close project')(page);
  const form = page.locator('section').filter({ hasText: 'What would you like to create?' });
  const picture = 'app/www/templates/cloud-hopper/assets/coin_gold.png';
  await form.locator('input[type=file]').setInputFiles(picture);
  await form.getByRole('textbox', { name: 'Ask AI' }).fill('Make a maze with this coin');
  await form.getByRole('button', { name: 'Send' }).click();
  await page.getByText('Your maze is ready.').waitFor();
  const projectFolder = join(folder, 'Documents/Kelvaro projects/My project');
  await expect.poll(() => existsSync(join(projectFolder, 'assets/coin_gold.png'))).toBe(true);

  const js_code = 'for (let i = 0; i < 9999; i++) await create_scene({ scene_name: "S" + i });';
  provider.script = () => ({ content: '', calls: [['run_script', { title: 'Add scenes', js_code }]] });
  await sendMessage(page, 'Add many scenes');
  await page.getByText('Add scenes').first().waitFor();
  await page.getByRole('button', { name: 'Stop' }).click();
  await page.getByText('Stopped. Ready when you are.').waitFor();
  const read = (): string => readFileSync(join(projectFolder, 'Maze.json'), 'utf8');
  await saveWithView(game);
  const stopped = read();
  await save(game);
  expect(read()).toBe(stopped);
  provider.script = () => ({ content: 'Here again.' });
  await sendMessage(page, 'Go on');
  await page.getByText('Here again.').waitFor();
  expect(provider.problems).toEqual([]);
});

test('a chat goes on in a window of its own, and in a second program window, without losing anything', async () => {
  provider.script = () => ({ content: 'First answer.' });
  const page = await beginChat('Hello', 'First answer.');
  const getInput = (each: Page) => each.getByRole('textbox', { name: 'Ask AI' }).last();
  await getInput(page).fill('Half typed');
  await page.getByRole('tab', { name: 'Ask AI' }).click({ button: 'right' });
  await page.getByText('Pop out in a separate window (beta)').click();
  const popOut = await game.waitForPage(async (each) => each !== page && /Ask AI/.test(await each.title()));
  await popOut.getByText('First answer.').waitFor();
  expect(await getInput(popOut).inputValue()).toBe('Half typed');

  const other = await game.openSecondWindow();
  await openFormerChat(other, 'Hello');
  await other.getByText('First answer.').waitFor();
  provider.script = () => 'no answer';
  await sendMessage(popOut, 'Take your time');
  await expect.poll(provider.getOpen).toBe(1);
  await sendMessage(other, 'From the second window');
  const getRefusal = (each: Page) => each.getByText('Another window is at work in this chat.');
  await getRefusal(other).waitFor();
  await popOut.getByRole('button', { name: 'Stop' }).click();
  await popOut.getByText('Stopped. Ready when you are.').waitFor();

  /** The chat belongs to the window that was at work until all is stored. */
  const sendUntil = (each: Page, text: string) =>
    waitFor(async () => {
      if (await getRefusal(each).count()) await getInput(each).press('Enter');
      return (await each.getByText(text).count()) > 0 || undefined;
    });
  provider.script = () => ({ content: 'Second answer.' });
  await sendUntil(other, 'Second answer.');
  await other.getByText('Take your time').waitFor();
  await sendMessage(popOut, 'And back');
  await sendUntil(popOut, 'From the second window');
  expect(provider.problems).toEqual([]);
});

test('a game that begins with a sentence is stored in the cloud, with a version for each answer', async () => {
  const services = await startServices();
  const { page } = await openAs(services, people.ada);
  await openChat(page);
  await sendMessage(page, 'Make a new game');
  await page.getByText('Your game is ready.').waitFor();
  const getChat = () => [...services.state.chats.values()][0]?.request.output ?? [];
  const getVersions = () =>
    getChat().map((item) =>
      'role' in item && item.role === 'user'
        ? item.projectVersionIdBeforeMessage
        : (item as { projectVersionIdAfterMessage?: string }).projectVersionIdAfterMessage,
    );
  await expect.poll(() => getVersions().at(-1)).toBeTruthy();
  expect([...services.state.projects.values()]).toMatchObject([{ name: 'My new game' }]);
  await page.getByRole('button', { name: 'Add a boss' }).click();
  await page.keyboard.press('Enter');
  await page.getByText('There is a').waitFor();
  await expect.poll(() => getVersions().at(-1)).toBeTruthy();
  expect(getVersions().filter(Boolean)).toHaveLength(3);

  // The chat goes on as a copy from where the game is taken back to. The version history keeps what was made by hand.
  await page.getByRole('tab', { name: 'Boss', exact: true }).waitFor();
  await addScene(page, 'By hand');
  await page.getByText('Restore version').first().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Restore' }).click();
  await page.getByRole('tab', { name: 'Boss', exact: true }).waitFor({ state: 'detached' });
  await page.getByText('View original chat').waitFor();
  expect(await page.getByText('Add a boss scene').count()).toBe(0);
  const [project] = [...services.state.projects.values()];
  expect(readScenes(services, project!.name)).toEqual(['Scene', 'Boss', 'By hand']);
  await sendMessage(page, 'Make a plan');
  await page.getByText('the score is counted').waitFor();
  await expect.poll(() => readScenes(services, project!.name)).toEqual(['Scene', 'Arena']);
  await services.close();
});
