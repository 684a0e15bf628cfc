import type { Clipboard, Protocol } from '../api';
import type { BrowserProcess } from './BrowserProcess';
import type { Browsers } from './Browsers';
import type { Conversation } from './DebuggingPipe';

/**
 * The system clipboard, accessed through a hidden page. It has its own origin, so that it never shares a process with a
 * page that is blocked waiting for it.
 */
export class ChromiumClipboard implements Clipboard {
  private helper: { browser: BrowserProcess; page: Promise<Conversation> } | null = null;

  constructor(
    private readonly browsers: Browsers,
    private readonly protocol: Protocol,
  ) {
    const headers = { 'Content-Type': 'text/html' };
    protocol.handle('clipboard', async () => new Response('<title>Clipboard</title>', { headers }));
  }

  async readText(): Promise<string> {
    return String(await this.evaluate('navigator.clipboard.readText()'));
  }

  async writeText(text: string): Promise<void> {
    await this.evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
  }

  private async evaluate(expression: string): Promise<unknown> {
    if (!this.helper?.browser.isRunning) {
      const browser = await this.browsers.getAny();
      if (!browser) throw new Error('The clipboard can only be used while a window is open.');
      const page = openHelper(browser, this.protocol.getSchemeUrl('clipboard', ''));
      this.helper = { browser, page };
      // The next call opens another one: a crashed page never answers.
      const forget = (): void => {
        if (this.helper?.page === page) this.helper = null;
      };
      page.then((opened) => opened.on('Inspector.targetCrashed', forget), forget);
    }
    const page = await this.helper.page;
    const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }
}

async function openHelper(browser: BrowserProcess, url: string): Promise<Conversation> {
  const { conversation } = browser;
  const { origin } = new URL(url);
  for (const name of ['clipboard-read', 'clipboard-write'])
    await conversation.send('Browser.setPermission', { permission: { name }, setting: 'granted', origin });
  const { targetId } = await conversation.send('Target.createTarget', { url, hidden: true });
  const page = await browser.attach(targetId);
  await page.send('Inspector.enable', {});
  await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
  return page;
}
