/** A 3D game by an assistant tool, changed in the panel, and the connection after a restart of the program. */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { FrameLocator } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { installTestTools } from '../aiProviders/testing/installTestTools';
import type { StoredProject } from './games/Games';
import { getPanel, sendIdea } from './testing/usePanel';

let home: string;
let editor: DesktopEditor;
let panel: FrameLocator;
async function start(): Promise<void> {
  editor = await openDesktopEditor(home);
  panel = getPanel(editor.page);
}
beforeAll(async () => {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-worlds-'));
  vi.stubEnv('PATH', installTestTools(home).folder + delimiter + process.env['PATH']);
  await start();
});
afterAll(async () => {
  await editor.close();
  vi.unstubAllEnvs();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/** By their file names. */
function readProjects(): Map<string, StoredProject> {
  const folder = join(home, 'Documents', 'Kelvaro projects');
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  return new Map(
    names
      .filter((name) => name.endsWith('.json'))
      .map((name) => [name, JSON.parse(readFileSync(join(folder, name), 'utf8'))]),
  );
}
const getLooks = ({ layouts: [scene] }: StoredProject): string[] =>
  scene!.events
    .filter(({ name }) => name === 'Kelvaro lighting')
    .map((group) => /ApplyLook3D\w*.+?"\\"([\w ]+)\\""/.exec(JSON.stringify(group))?.[1] ?? '');

test('a 3D world is as it was asked for, and only its light changes with another look', async () => {
  await editor.page.getByText('Connect your AI').first().click();
  await panel.getByRole('button', { name: 'Continue with Claude' }).click();
  await panel.getByRole('button', { name: 'Continue to chat' }).click();
  await sendIdea(panel, 'a driving game at night');
  await panel.locator('#runtime').waitFor();
  const [[file, game]] = [...readProjects()] as [[string, StoredProject]];
  const { instances } = game.layouts[0]!;
  expect(game.properties.name).toBe('Night drive');
  const template = JSON.parse(readFileSync('app/www/templates/airfield-drift/airfield-drift.json', 'utf8'));
  const countCones = (project: StoredProject) =>
    project.layouts[0]!.instances.filter(({ name }) => name === 'Cone').length;
  expect(countCones(game)).toBe(countCones(template) + 2 * 5);
  expect(getLooks(game)).toEqual(['Neon city']);

  await panel.locator('#light').selectOption('Sunset');
  await expect.poll(() => readProjects().size).toBe(2);
  const [copy] = [...readProjects()].flatMap(([name, project]) => (name === file ? [] : project));
  expect(getLooks(copy!)).toEqual(['Sunset']);
  expect(copy!.layouts[0]!.instances).toEqual(instances);
});

test('the connection is there after a restart, until it is forgotten', async () => {
  await editor.close();
  await start();
  const openPanel = () =>
    editor.page.locator('#project-game-chat:visible, #create-game-with-ai:visible').first().click();
  await openPanel();
  await panel.locator('#idea').waitFor();
  await panel.locator('#settings').click();
  await panel.getByRole('button', { name: 'Forget connection' }).click();
  await panel.getByRole('button', { name: 'Continue with Claude' }).waitFor();
  await editor.close();
  await start();
  await openPanel();
  await panel.getByRole('button', { name: 'Continue with Claude' }).waitFor();
});
