import { join } from 'node:path';
import type { DesktopShell } from '@shell/api';
import type { DesignDraft, DesignProgress } from '../games/Games';
import { chat } from './chat';
import { activate, connect, describe, services, signedIn } from './connection';
import { type Machine, type ToolName, thisMachine } from './machine';
import type {
  ConnectChoice,
  ConnectListener,
  ModelChoice,
  ProviderConnection,
  ProviderName,
  Providers,
} from './Providers';
import { load, save } from './preferences';
import { cli } from './tools';

const longestAnswer = 180_000;
/** In bytes, on Linux. Other systems than Windows take more. */
const largestArgument = 131_072;
/** In characters, with those that escape others. The rest of the command line needs some, too. */
const longestWindowsArgument = 31_000;

// A prompt holds texts of projects, which anybody may have written: the tools can't act on them.
const codexIsolation = ['--ignore-user-config', '--ignore-rules', '--ephemeral', '--skip-git-repo-check'];
const claudeIsolation = ['--tools', '', '--strict-mcp-config', '--no-session-persistence'];

/** The arguments of each tool, before and after the choice of a model. The prompt follows, or is read from the input. */
const toolArguments: Record<ToolName, [string[], string[]]> = {
  codex: [['exec'], [...codexIsolation, '--sandbox', 'read-only', '-']],
  claude: [['-p'], [...claudeIsolation, '--output-format', 'text']],
  agy: [['--mode', 'plan', '--disable-slash-commands'], ['-p']],
};

export class UserProviders implements Providers {
  readonly services = services;
  readonly describe = describe;
  /** It outlives all panels, so that a key that isn't remembered is asked for only once in a run. */
  private account: ProviderConnection | null = null;
  private readonly file: string;

  constructor(
    private readonly shell: Pick<DesktopShell, 'app' | 'secrets'>,
    private readonly machine: Machine = thisMachine,
  ) {
    this.file = join(shell.app.getPath('userData'), 'assistant.json');
  }

  get canRemember(): boolean {
    return this.shell.secrets.isAvailable();
  }

  getAccount(): ProviderConnection | null {
    this.account ??= load(this.file, this.shell.secrets, this.machine);
    return this.account;
  }

  connect(
    choice: ConnectChoice,
    signal: AbortSignal,
    listener: ConnectListener,
  ): Promise<ProviderConnection> {
    return connect(this.machine, choice, signal, listener);
  }

  activate(candidate: ProviderConnection | null, choice: ModelChoice): ProviderConnection {
    const account = activate(candidate, choice);
    this.setAccount(account);
    return account;
  }

  forget(): void {
    this.setAccount(null);
  }

  private setAccount(account: ProviderConnection | null): void {
    try {
      save(this.file, this.shell.secrets, account);
    } catch {
      throw new Error('Cannot save these settings. Check your account permissions or turn off Remember.');
    }
    this.account = account;
  }

  async signedIn(provider: ProviderName, signal: AbortSignal): Promise<boolean> {
    return provider === 'api' || provider === 'codex' || signedIn(this.machine, provider, signal);
  }

  fits({ provider }: ProviderConnection, prompt: string): boolean {
    if (provider !== 'agy') return true;
    return this.machine.platform === 'win32'
      ? prompt.replace(/["\\]/g, '__').length < longestWindowsArgument
      : Buffer.byteLength(prompt) < largestArgument;
  }

  async ask(
    connection: ProviderConnection,
    prompt: string,
    signal: AbortSignal,
    onProgress: (progress: DesignProgress) => void,
  ): Promise<string> {
    const { provider } = connection;
    if (provider === 'api') {
      const limited = AbortSignal.any([signal, AbortSignal.timeout(longestAnswer)]);
      return chat(connection, [{ role: 'user', content: prompt }], limited, (text) => {
        const draft = readDraft(text);
        const name = draft.title ?? draft.mode;
        if (name) onProgress({ draft, message: `Building ${name}…` });
      });
    }
    const model = connection.model?.trim();
    if (model && !/^[a-z\d][\w./:-]{0,99}$/i.test(model)) throw new Error('Choose a model from the list.');
    if (provider === 'codex' && !(await signedIn(this.machine, provider, signal)))
      throw new Error('Use Sign in with ChatGPT in Codex first.');
    const [start, end] = toolArguments[provider];
    const args = [...start, ...(model ? ['--model', model] : []), ...end];
    return provider === 'agy'
      ? cli(this.machine, provider, [...args, prompt], '', signal, { timeoutMs: longestAnswer })
      : cli(this.machine, provider, args, prompt, signal, { timeoutMs: longestAnswer });
  }
}

/** What is known of a design while its JSON is still being written. */
function readDraft(text: string): DesignDraft {
  const fields = text.matchAll(/"(title|mode|look|sky|search)"\s*:\s*"([^"]{1,60})"/g);
  return Object.fromEntries([...fields].map(([, name, value]) => [name, value]));
}
