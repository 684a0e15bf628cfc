import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { FrameLocator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { installTestTools, type TestTools } from '../aiProviders/testing/installTestTools';
import { startTestProvider, type TestProvider } from '../aiProviders/testing/startTestProvider';
import { isProcessAlive } from '../commandLine/isProcessAlive';
import { connectWithKey, getPanel, sendIdea } from './testing/usePanel';

let folder: string;
let service: TestProvider;
let tools: TestTools;
let editor: DesktopEditor;
let page: Page;
let panel: FrameLocator;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'sign-in-'));
  service = await startTestProvider(folder);
  tools = installTestTools(folder);
  vi.stubEnv('NODE_EXTRA_CA_CERTS', service.certificate);
  vi.stubEnv('PATH', tools.folder + delimiter + process.env['PATH']);
  editor = await openDesktopEditor(folder);
  page = editor.page;
  panel = getPanel(page);
});
afterAll(async () => {
  await editor?.close();
  await service?.stop();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true });
});

test('an assistant tool designs a game that plays at once, and is never left running', async () => {
  await page.getByText('Connect your AI').first().click();
  tools.change('claude', { isSignedIn: false, signInTime: null });
  const choose = panel.getByRole('button', { name: 'Continue with Claude' });
  await choose.click();
  await panel.getByRole('button', { name: 'Open sign-in page' }).waitFor();
  await panel.getByRole('button', { name: 'Cancel' }).click();
  await choose.waitFor();

  tools.change('claude', { signInTime: 100 });
  await choose.click();
  await panel.getByRole('button', { name: 'Continue to chat' }).click();
  await sendIdea(panel, 'a frog collects gems');
  await panel.getByText('Saved a new project file.').waitFor();
  // Nobody is asked whether to trust it.
  await expect
    .poll(() => page.frames().map((frame) => new URL(frame.url()).host))
    .toContainEqual(expect.stringMatching(/-view\.localhost$/));

  const calls = tools.getCalls();
  const processes = calls.flatMap((call) => call.processes);
  await expect.poll(() => processes.filter(isProcessAlive)).toEqual([]);
  // The folders that the tool ran in.
  await expect.poll(() => calls.map(({ cwd }) => cwd).filter(existsSync)).toEqual([]);
});

test('an API key stays in the memory of the main process', async () => {
  await panel.locator('#settings').click();
  await panel.getByRole('button', { name: 'Forget connection' }).click();
  await connectWithKey(panel, service);
  await sendIdea(panel, 'refuse 429');
  await panel.getByText('API error 429.').first().waitFor();
  await sendIdea(panel, 'a question');
  await panel.getByText('Collect the gems, and avoid the bees.').waitFor();
  const holders = execFileSync('sh', ['-c', 'grep -rl "$0" "$1" || true', service.key, folder]);
  expect(holders.toString()).toBe('');
});
