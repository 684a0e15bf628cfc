/** Connects to the provider that the user has chosen. Keys and sign-in pages stay in the main process. */
import { stripVTControlCharacters } from 'node:util';
import { ProductConfig } from '../ProductConfig';
import { limitTime, readWhole } from '../requests';
import { endpointUrl, isKey } from './chat';
import { install } from './install';
import { isTool, type Machine, type ToolName } from './machine';
import type {
  ApiService,
  ConnectionSummary,
  ConnectListener,
  ModelChoice,
  ProviderConnection,
} from './Providers';
import { cli, executable } from './tools';

/**
 * Without a domain, the spread in `services` adds nothing, and connectApi refuses that service
 * like an unknown one.
 */
const { zukkoDomain } = ProductConfig;

/** In the order in which they are listed. */
export const services: Readonly<Record<string, ApiService>> = {
  openai: {
    title: 'OpenAI',
    endpoint: 'https://api.openai.com/v1',
    keys: 'https://platform.openai.com/api-keys',
  },
  openrouter: {
    title: 'OpenRouter',
    endpoint: 'https://openrouter.ai/api/v1',
    keys: 'https://openrouter.ai/settings/keys',
  },
  ...(zukkoDomain && {
    zukko: {
      title: 'Zukko',
      endpoint: `https://api.${zukkoDomain}/v1`,
      keys: `https://${zukkoDomain}/app/api-keys`,
    },
  }),
  custom: { title: 'Other compatible API' },
};

/**
 * The `status` and `login` lists are arguments that cli passes to the tool, one entry for each.
 */
interface SignInCommands {
  name: string;
  status: string[];
  login: string[];
  /** The oldest version that is used. */
  min: [number, number, number];
  /** Where the provider's sign-in pages are. */
  hosts: string[];
}

/**
 * What differs between the tools when they sign in: isRecent reads `min`, signedIn `status`, logIn
 * `login`, and signInPage `hosts`.
 */
const signIn: Record<ToolName, SignInCommands> = {
  codex: {
    name: 'ChatGPT',
    status: ['login', 'status'],
    login: ['login'],
    min: [0, 154, 0],
    hosts: ['auth.openai.com'],
  },
  claude: {
    name: 'Claude',
    status: ['auth', 'status'],
    login: ['auth', 'login'],
    min: [2, 1, 100],
    hosts: ['claude.ai', 'platform.claude.com', 'console.anthropic.com'],
  },
  agy: {
    name: 'Antigravity',
    status: ['login', '--status'],
    login: ['login'],
    min: [1, 5, 28],
    hosts: ['accounts.google.com'],
  },
};

/**
 * In milliseconds. The last gives the user five minutes to finish in the browser.
 */
const [longestStart, longestStatus, longestList, longestSignIn] = [10_000, 15_000, 12_000, 300_000];

/** What a page sent, as it arrived. */
type Choice = Partial<Record<'provider' | 'service' | 'endpoint' | 'key', unknown>> | undefined;

/** Returns a connection without a chosen model. */
export async function connect(
  machine: Machine,
  choice: Choice,
  signal: AbortSignal,
  listener: ConnectListener,
): Promise<ProviderConnection> {
  // An API needs no installed tool, so it skips the version check and the sign-in below.
  if (choice?.provider === 'api') return connectApi(choice, signal, listener);
  if (!isTool(choice?.provider)) throw new Error('Choose a provider.');
  const { provider } = choice;
  const { name } = signIn[provider];
  listener.onStatus(`Checking ${name}…`);
  if (!(await isRecent(machine, provider, signal)))
    await install(machine, provider, signal, (status) => listener.onStatus(status));
  // The status is asked again after the login: that the command ended without an error doesn't
  // prove that there is a usable account.
  if (!(await signedIn(machine, provider, signal))) {
    await logIn(machine, provider, signal, listener);
    if (!(await signedIn(machine, provider, signal)))
      throw new Error(`Could not confirm your ${name} account. Sign in again with an eligible account.`);
  }
  listener.onStatus('Loading models…');
  return { provider, models: await accountModels(machine, provider, signal) };
}

/**
 * Checks the service and the URL before the key goes anywhere. Loading the models then also tests
 * the key.
 */
async function connectApi(
  { service, endpoint, key }: NonNullable<Choice>,
  signal: AbortSignal,
  { onStatus }: ConnectListener,
): Promise<ProviderConnection> {
  // Own properties only, or a name such as `constructor` would pass as a service.
  if (typeof service !== 'string' || !Object.hasOwn(services, service))
    throw new Error('Choose an API provider.');
  const url = endpointUrl(services[service]!.endpoint ?? endpoint);
  onStatus(`Loading models from ${url.host}…`);
  const models = await apiModels(url, key, signal);
  // The cast holds because apiModels throws unless isKey accepts the key.
  return { provider: 'api', service, endpoint: url.href, key: key as string, models };
}

/**
 * False also for a tool that is absent, fails or prints no version: connect then installs one.
 */
async function isRecent(machine: Machine, program: ToolName, signal: AbortSignal): Promise<boolean> {
  if (!executable(machine, program)) return false;
  const output = await cli(machine, program, ['--version'], '', signal, { timeoutMs: longestStart }).catch(
    () => '',
  );
  // The catch above turns a cancelled call into an empty output too. Without this line, a cancel
  // would look like an old version and start an installation.
  signal.throwIfAborted();
  const version = /(\d+)\.(\d+)\.(\d+)/.exec(output)?.slice(1).map(Number);
  if (!version) return false;
  const { min } = signIn[program];
  // The first part that differs decides. With a minimum of 0.154.0, version 0.155.2 gives 0, 1, 2
  // and so 1, which is recent; 0.153.9 gives 0, -1, 9 and so -1, which isn't. Equal versions leave
  // undefined, which counts as 0.
  const difference = version.map((part, index) => part - min[index]!).find((each) => each !== 0);
  return (difference ?? 0) >= 0;
}

async function logIn(
  machine: Machine,
  program: ToolName,
  signal: AbortSignal,
  { onStatus, onPage }: ConnectListener,
): Promise<void> {
  const { name, login } = signIn[program];
  onStatus(`Finish signing in to ${name} in your browser. This window will continue automatically.`);
  // The end of the output, since a URL can be split between chunks. It is emptied once a page was
  // found, or the next chunk would report the same page again.
  let recent = '';
  const onLoginOutput = (chunk: string): void => {
    recent = (recent + chunk).slice(-16_384);
    const page = signInPage(program, recent);
    if (!page) return;
    // A later page replaces it.
    recent = '';
    onPage(page);
  };
  try {
    await cli(machine, program, login, '', signal, { timeoutMs: longestSignIn, onLoginOutput });
  } catch {
    throw new Error('Sign-in did not finish. Try again and approve access in your browser.');
  } finally {
    // Withdraws the page, whether the sign-in succeeded or failed.
    onPage(null);
  }
}

/** The provider's sign-in page, if a tool has printed its URL: only that is ever opened. */
export function signInPage(program: ToolName, text: string): string | null {
  // More output has to follow, or the URL may be cut.
  for (const [address] of text.matchAll(/https:\/\/[^\s\p{Cc}<>"']+(?=[\s\p{Cc}])/gu)) {
    if (!URL.canParse(address)) continue;
    // `host` includes a port other than the default one, so a listed host on another port doesn't
    // match.
    const { host, username, password, pathname, searchParams, href } = new URL(address);
    // All conditions must hold. Paths such as `/oauth/authorize` and `/o/oauth2/v2/auth` pass, but
    // nothing may follow them.
    const isPage =
      signIn[program].hosts.includes(host) &&
      !username &&
      !password &&
      /^(\/o)?\/oauth2?(\/v2)?\/(auth|authorize)$/.test(pathname) &&
      searchParams.has('client_id') &&
      searchParams.has('state');
    if (isPage) return href;
  }
  return null;
}

export async function signedIn(machine: Machine, program: ToolName, signal: AbortSignal): Promise<boolean> {
  try {
    const { status } = signIn[program];
    const output = await cli(machine, program, status, '', signal, { timeoutMs: longestStatus });
    // The command must succeed and also name this kind of account; any other output counts as
    // signed out.
    if (program === 'codex') return /chatgpt/i.test(output);
    // Here it is enough that the command didn't fail.
    if (program === 'agy') return true;
    const account = JSON.parse(output);
    return account.loggedIn === true && ['claude.ai', 'oauth_token'].includes(account.authMethod);
  } catch {
    // A cancel has to end connect. As a mere false, it would open the sign-in.
    signal.throwIfAborted();
    return false;
  }
}

/**
 * Up to 160 characters, the longest model name that chat accepts. The first must be a letter or
 * digit, so no id is empty or starts with a dash.
 */
const isId = (id: unknown): id is string => typeof id === 'string' && /^[a-z\d][\w.:/+-]{0,159}$/i.test(id);

/** The models of an account. An empty id, for its default, comes first. */
async function accountModels(machine: Machine, program: ToolName, signal: AbortSignal): Promise<string[]> {
  const list = async (): Promise<unknown[]> => {
    if (program === 'claude') return ['sonnet', 'opus', 'haiku'];
    if (program === 'codex') return codexModels(machine, signal);
    return googleModels(await cli(machine, program, ['models'], '', signal, { timeoutMs: longestList }));
  };
  // A list that can't be loaded is no error: the default model remains. Only a cancel is passed
  // on, by the next line.
  const found = await list().catch(() => []);
  signal.throwIfAborted();
  // Stricter than for an API: at most 100 characters and no plus sign.
  const ids = found.filter((id) => isId(id) && id.length <= 100 && !id.includes('+')) as string[];
  return ['', ...new Set(ids)];
}

/**
 * Sends all three messages at once, one JSON object per line, and picks the answer by its id, as
 * other messages can come before it.
 */
async function codexModels(machine: Machine, signal: AbortSignal): Promise<unknown[]> {
  const client = { name: 'kelvaro', title: 'Kelvaro', version: ProductConfig.productVersion };
  const messages = [
    { id: 1, method: 'initialize', params: { clientInfo: client } },
    { method: 'initialized', params: {} },
    { id: 2, method: 'model/list', params: { limit: 100 } },
  ];
  const input = messages.map((message) => `${JSON.stringify(message)}\n`).join('');
  const output = await cli(machine, 'codex', ['app-server'], input, signal, {
    timeoutMs: longestList,
    // Ends the call once the whole line with answer 2 has arrived. The comma or brace after the
    // digit keeps an id such as 20 from matching.
    until: (text) => /"id"\s*:\s*2\s*[,}].*\n/.test(text),
  });
  const answers = output.split('\n').map((line) => JSON.parse(line));
  // Throws if there is no such answer or it has no result; accountModels then offers just the
  // default.
  const { data } = answers.find(({ id }) => id === 2).result;
  return data
    .filter(({ hidden }: { hidden?: boolean }) => hidden !== true)
    .map(({ model, id }: { model?: unknown; id?: unknown }) => model ?? id);
}

/** Picks the ids out of a list for people. */
export const googleModels = (text: string): string[] =>
  stripVTControlCharacters(text)
    .split('\n')
    .flatMap(
      (line) => /(?<=^|[\s│*•(])(gemini|claude|gpt|antigravity|agy)[-_.][\w.:-]+/i.exec(line)?.[0] ?? [],
    );

const largestList = 6_000_000;
const mostModels = 3000;
/**
 * The names after `^` count only at the start of an id: `tts-1` is left out, while `whisper` is
 * found anywhere.
 */
const otherUses =
  /embedding|whisper|moderation|dall-e|transcribe|realtime|audio|^(tts-|sora-|gpt-image|babbage|davinci)/i;

/** The chat models that a key can use. */
async function apiModels(endpoint: URL, key: unknown, signal: AbortSignal): Promise<string[]> {
  // Has to come before the request: a key that passes has no spaces or line breaks, so it fits
  // into a header.
  if (!isKey(key)) throw new Error('Paste your API key without spaces.');
  // A copy, because connectApi still stores the URL that it passed.
  const url = new URL(endpoint);
  url.pathname = url.pathname.replace(/\/chat\/completions$/, '/models');
  // One limit of 20 seconds for both the request and the reading of its body.
  const limited = limitTime(signal, 20_000);
  const response = await fetch(url, {
    redirect: 'error',
    signal: limited,
    headers: { Authorization: `Bearer ${key}`, Accept: 'application/json' },
  }).catch(() => {
    throw new Error('Could not reach the provider. Check the URL and try again.');
  });
  if (!response.ok) {
    await response.body?.cancel();
    throw new Error(getListAdvice(response.status));
  }
  // A list that can't be read or parsed ends up empty, and gets the same message as one without
  // chat models.
  const models = await readWhole(response, limited, largestList)
    .then((list) => (list ? readModels(list.toString()) : []))
    .catch(() => []);
  if (models.length === 0) throw new Error('No chat models found. Check model access with your provider.');
  return models;
}

function getListAdvice(status: number): string {
  if (status === 401 || status === 403)
    return 'Access denied. Create a key with model access or paste a different key.';
  return status === 429
    ? 'Too many requests. Wait a minute and try again.'
    : 'Cannot list models. Check that the provider supports /models at this base URL.';
}

function readModels(json: string): string[] {
  const list = JSON.parse(json);
  // Accepts a bare array, or one under `data` or `models`; the first that is an array wins.
  const rows: unknown[] = [list, list.data, list.models].find(Array.isArray) ?? [];
  const ids = rows
    .map((row) => (typeof row === 'string' ? row : (row as { id?: unknown } | null)?.id))
    .filter((id): id is string => isId(id) && !otherUses.test(id));
  // Sorted before it is cut, so the same models remain whatever order the service lists them in.
  return [...new Set(ids)].sort().slice(0, mostModels);
}

/** All that pages may know of a connection. */
export function describe(connection: ProviderConnection | null): ConnectionSummary | null {
  // The fields are named one by one, so that the key stays out, and so does any field added later.
  // Of the endpoint, only the host is given.
  if (!connection) return null;
  const { provider, service, endpoint, models, model, stream, remember } = connection;
  const host = endpoint && new URL(endpoint).host;
  return { provider, service, host, models, model, stream, remember };
}

export function activate(candidate: ProviderConnection | null, choice: ModelChoice): ProviderConnection {
  const { model, stream, remember } = choice ?? {};
  // An empty model passes for a tool, whose list starts with one, but not for an API, as isId
  // refuses it there.
  if (!candidate?.models.includes(model)) throw new Error('Choose a model from the list.');
  // Returns a new object and leaves the candidate as it was. Only an API connection can be
  // remembered, whatever the page asks for.
  return { ...candidate, model, stream: !!stream, remember: candidate.provider === 'api' && !!remember };
}
