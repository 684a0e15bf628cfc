/*
 * Opens the built creator page in a browser, with a test answering in place of its host. Requests
 * of the page pass through askHost to the test's handlers and are recorded in calls, while tell
 * sends progress the other way, to the callback that the page gave to listen. Both ways are
 * prepared before the navigation, since the page's own scripts expect the bridge to be there.
 */
import type { EditorSite } from '@foundation/testing/openEditorPage';
import { describeTheme } from '@ui/themes/describeTheme';
import type { Page } from 'playwright-core';
import type { CreatorBridge, PanelActions, PanelInfo, PanelProgress } from '../../../creatorPanel/PanelPage';

/**
 * With never as the parameter, a handler may declare whatever type of data it expects.
 */
type Host = { [Name in keyof PanelActions]?: (data: never) => unknown };

export interface PanelPage {
  page: Page;
  /** What the page has asked for, without its reports of the preview's place. */
  calls: [action: string, data?: unknown][];
  tell(progress: PanelProgress): Promise<void>;
}

export const makeInfo = (changes: Partial<PanelInfo> = {}, themeName = 'Vacuum'): PanelInfo => ({
  layout: null,
  currentVersion: false,
  services: {
    openai: { title: 'OpenAI', endpoint: 'https://api.example.com/v1', keys: 'https://example.com/keys' },
    custom: { title: 'Other compatible API' },
  },
  account: null,
  isConnectionLost: false,
  canRemember: true,
  conversation: 0,
  history: [],
  hasDraft: false,
  canUndo: false,
  canRedo: false,
  editable: false,
  targets: [],
  theme: describeTheme(themeName),
  ...changes,
});

/** The built page of the panel, with the test as its host. */
export async function openPanelPage(
  { context, url }: EditorSite,
  host: Host,
  size = { width: 397, height: 700 },
): Promise<PanelPage> {
  const page = await context.newPage();
  await page.setViewportSize(size);
  const calls: PanelPage['calls'] = [];
  const answers = host as Record<string, ((data: unknown) => unknown) | undefined>;
  await page.exposeFunction('askHost', (...call: [string, unknown?]) => {
    // Reports of bounds still reach a handler; they are only left out of the record.
    if (call[0] !== 'bounds') calls.push(call);
    // An action without a handler gives undefined, so a test supplies just the answers it needs.
    return answers[call[0]]?.(call[1]);
  });
  await page.addInitScript(() => {
    const scope = globalThis as unknown as {
      askHost: CreatorBridge['call'];
      creator: CreatorBridge;
      tellPage: (progress: PanelProgress) => void;
    };
    scope.creator = {
      call: (...call) => scope.askHost(...call),
      listen(callback) {
        scope.tellPage = callback;
      },
    };
  });
  await page.goto(new URL('creator/index.html', url).href);
  await page.locator('body[data-section]').waitFor();
  return {
    page,
    calls,
    // Rejects as long as the page hasn't called listen, because tellPage is set there.
    tell: (progress) =>
      page.evaluate(
        (given) => (globalThis as unknown as { tellPage(given: unknown): void }).tellPage(given),
        progress as unknown,
      ),
  };
}
