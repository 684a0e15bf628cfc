import { join } from 'node:path';
import type { DesktopShell } from '@shell/api';
import type { AiProviderState, ChatCompletion, ChatCompletionRequest } from '../channels';
import type { DesignDraft, DesignProgress } from '../creatorPanel/games/Games';
import { limitTime } from '../requests';
import { chat } from './chat';
import { activate, connect, describe, services, signedIn } from './connection';
import { type Machine, type ToolName, thisMachine } from './machine';
import { ProviderError } from './ProviderError';
import type {
  ConnectChoice,
  ConnectListener,
  ModelChoice,
  ProviderConnection,
  ProviderName,
  Providers,
} from './Providers';
import { load, save, wasConnected } from './preferences';
import { parseReply, toPrompt } from './textToolCalls';
import { cli } from './tools';

const longestAnswer = 180_000;
const longestTurn = 300_000;
/** In bytes, on Linux. Other systems than Windows take more. */
const largestArgument = 131_072;
/** In characters, with those that escape others. The rest of the command line needs some, too. */
const longestWindowsArgument = 31_000;

// A prompt holds texts of projects, which anybody may have written: the tools can't act on them.
const codexIsolation = [
  ...['--ignore-user-config', '--ignore-rules', '--ephemeral', '--skip-git-repo-check'],
  // Its sandbox lets commands read all files of the user. The oldest version that is used knows these features, too.
  ...['shell_tool', 'unified_exec', 'view_image', 'apps', 'plugins', 'browser_use', 'computer_use'].flatMap(
    (feature) => ['--disable', feature],
  ),
];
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
  private readonly listeners: (() => void)[] = [];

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

  getState(): AiProviderState {
    if (this.getAccount()) return 'connected';
    return wasConnected(this.file) ? 'connection lost' : 'not connected';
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
    for (const listener of this.listeners) listener();
  }

  onChanged(listener: () => void): void {
    this.listeners.push(listener);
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

  async complete(request: ChatCompletionRequest, signal: AbortSignal): Promise<ChatCompletion> {
    const connection = this.getAccount();
    const limited = limitTime(signal, longestTurn);
    try {
      if (!connection) throw new ProviderError('not-connected', 'Connect your AI first.');
      if (connection.provider === 'api') return { reply: await chat(connection, request, limited) };
      const prompt = toPrompt(request);
      if (!this.fits(connection, prompt))
        throw new ProviderError(
          'context-too-large',
          'This tool takes no conversation of this length. Connect an API key or another tool.',
        );
      return { reply: parseReply(await this.ask(connection, prompt, limited, () => {}, longestTurn)) };
    } catch (error) {
      const { code = otherFailure, message } = error as Error & { code?: unknown };
      if (limited.aborted && !signal.aborted)
        return { error: { code: 'model-timeout', message: 'The model took more than five minutes.' } };
      return { error: { code: typeof code === 'string' ? code : otherFailure, message } };
    }
  }

  async ask(
    connection: ProviderConnection,
    prompt: string,
    signal: AbortSignal,
    onProgress: (progress: DesignProgress) => void,
    timeoutMs = longestAnswer,
  ): Promise<string> {
    const { provider } = connection;
    if (provider === 'api') {
      const limited = limitTime(signal, timeoutMs);
      const request = { messages: [{ role: 'user' as const, content: prompt }], tools: [] };
      let nextLength = 0;
      const { content } = await chat(connection, request, limited, (text) => {
        // Models write a few letters at a time. To search a long text after each would keep the main process busy.
        if (text.length < nextLength) return;
        nextLength = text.length * 1.05;
        const draft = readDraft(text);
        const name = draft.title ?? draft.mode;
        if (name) onProgress({ draft, message: `Building ${name}…` });
      });
      return content ?? '';
    }
    const model = connection.model?.trim();
    if (model && !/^[a-z\d][\w./:-]{0,99}$/i.test(model)) throw new Error('Choose a model from the list.');
    if (provider === 'codex' && !(await signedIn(this.machine, provider, signal)))
      throw new Error('Use Sign in with ChatGPT in Codex first.');
    const [start, end] = toolArguments[provider];
    const args = [...start, ...(model ? ['--model', model] : []), ...end];
    return provider === 'agy'
      ? cli(this.machine, provider, [...args, prompt], '', signal, { timeoutMs })
      : cli(this.machine, provider, args, prompt, signal, { timeoutMs });
  }
}

/** Failures that have no code of their own can be gone at the next try. */
const otherFailure = 'provider-error';

/** What is known of a design while its JSON is still being written. */
function readDraft(text: string): DesignDraft {
  const fields = text.matchAll(/"(title|mode|look|sky|search)"\s*:\s*"([^"]{1,60})"/g);
  return Object.fromEntries([...fields].map(([, name, value]) => [name, value]));
}
