import { randomBytes } from 'node:crypto';
import { basename } from 'node:path';
import type {
  Dialogs,
  MessageBoxOptions,
  OpenDialogOptions,
  Protocol,
  SaveDialogOptions,
  ShellWindow,
  Windows,
} from '../api';
import { getStats } from '../system/getStats';
import { type ChooserOptions, completeName, getStart, takeStep } from './fileChooser';
import { type DialogPage, renderPage } from './html';
import { getCancelId, getMessageBoxSize, renderMessageBox } from './messageBox';
import { chooseWithSystem, getChooserCommands } from './systemChooser';

/** Where the answers come from: the user, in the system's choosers or only in windows of ours, or nobody. */
export type DialogMeans = 'system' | 'windows' | 'nobody';

type Step<Result> = { page: DialogPage } | { result: Result };

/** The scheme under which dialogs are shown. Their pages share no process with a page that waits for them. */
const scheme = 'dialog';

interface DialogsOptions {
  applicationName: string;
  platform: string;
  means: DialogMeans;
  log(message: string): void;
}

/** Message boxes are small windows of ours, choosers those of the system where it has some. */
export class ShellDialogs implements Dialogs {
  /** The handler of each open dialog, by the secret in its URL. */
  private readonly open = new Map<string, (query: URLSearchParams) => Promise<string | null>>();
  /** The windows for which files are being chosen. */
  private readonly choosing = new Set<ShellWindow | null>();

  constructor(
    private readonly options: DialogsOptions,
    private readonly windows: Windows,
    private readonly protocol: Protocol,
  ) {
    protocol.handle(scheme, async (rest) => {
      const [secret = '', query] = rest.split('?');
      const page = (await this.open.get(secret)?.(new URLSearchParams(query))) ?? null;
      const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' };
      // After the last step the window keeps its page: one that loads another while it closes can stay open.
      return new Response(page, { status: page === null ? 204 : 200, headers });
    });
  }

  async showMessageBox(parent: ShellWindow | null, options: MessageBoxOptions): Promise<number> {
    const cancelId = getCancelId(options);
    if (this.options.means === 'nobody') {
      this.options.log(`Nobody can answer, which counts as closing: ${options.message}`);
      return cancelId;
    }
    const look = { title: options.title, ...getMessageBoxSize(options) };
    return this.ask<number>(parent, look, cancelId, async (query) => {
      const answer = query.get('answer');
      return answer === null
        ? { page: renderMessageBox(options, this.options.applicationName) }
        : { result: Number(answer) };
    });
  }

  showOpenDialog(parent: ShellWindow | null, options: OpenDialogOptions): Promise<string[]> {
    return this.choose(parent, { kind: 'open', options });
  }

  async showSaveDialog(parent: ShellWindow | null, options: SaveDialogOptions): Promise<string | null> {
    return (await this.choose(parent, { kind: 'save', options }))[0] ?? null;
  }

  private async choose(parent: ShellWindow | null, chooser: ChooserOptions): Promise<string[]> {
    // A double click must open only one chooser.
    if (this.choosing.has(parent)) return [];
    this.choosing.add(parent);
    try {
      return await this.showChooser(parent, chooser);
    } finally {
      this.choosing.delete(parent);
    }
  }

  private async showChooser(parent: ShellWindow | null, chooser: ChooserOptions): Promise<string[]> {
    const { title, defaultPath } = chooser.options;
    if (this.options.means === 'nobody') {
      this.options.log(`Nobody can choose a file, which counts as cancelling: ${title}`);
      return [];
    }
    const start = await getStart(defaultPath);
    if (this.options.means === 'system') {
      const unblock = parent?.block();
      const commands = getChooserCommands(this.options.platform, chooser, start);
      const chosen = await chooseWithSystem(commands).finally(unblock);
      if (chosen) return chooser.kind === 'save' ? this.complete(parent, chooser, chosen) : chosen;
    }
    return this.ask(parent, { title, width: 800, height: 560 }, [], async (query) => {
      const step = await takeStep(chooser, start, query);
      return 'page' in step ? step : { result: step.chosen };
    });
  }

  /** Some choosers add no extension, and haven't asked about the file that has it. */
  private async complete(
    parent: ShellWindow | null,
    { options }: ChooserOptions,
    [path]: string[],
  ): Promise<string[]> {
    if (!path) return [];
    const completed = completeName(path, options.filters);
    if (completed === path || !(await getStats(completed))) return [completed];
    const message = `${basename(completed)} exists already. Do you want to replace it?`;
    const buttons = ['Replace', 'Cancel'];
    const answer = await this.showMessageBox(parent, { message, buttons, defaultId: 1, cancelId: 1 });
    return answer === 0 ? [completed] : [];
  }

  /** Shows a window whose pages lead to a result. */
  private ask<Result>(
    parent: ShellWindow | null,
    look: { title?: string; width: number; height: number },
    whenClosed: Result,
    takeStep: (query: URLSearchParams) => Promise<Step<Result>>,
  ): Promise<Result> {
    const secret = randomBytes(16).toString('hex');
    const backgroundColor = parent?.getBackgroundColor() ?? '#ffffff';
    const window = this.windows.create({
      ...look,
      useContentSize: true,
      backgroundColor,
      parent,
      modal: parent !== null,
    });
    window.removeMenu();
    return new Promise((resolve) => {
      window.on('closed', () => {
        this.open.delete(secret);
        resolve(whenClosed);
      });
      this.open.set(secret, async (query) => {
        const step = await takeStep(query);
        if ('page' in step) return renderPage(step.page, backgroundColor);
        resolve(step.result);
        window.destroy();
        return null;
      });
      window.webContents.loadURL(this.protocol.getSchemeUrl(scheme, secret)).catch(() => {
        // Closed before it was shown: "closed" has resolved it.
      });
    });
  }
}
