import { execFileSync, spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { rolldown } from 'rolldown';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { ChatMessage, ChatTool } from '../channels';
import { isProcessAlive } from '../commandLine/isProcessAlive';
import { RecordingShell } from '../testing/RecordingShell';
import { chat, endpointUrl } from './chat';
import { googleModels, signInPage } from './connection';
import { type AssistantClients, type Machine, type ToolName, thisMachine } from './machine';
import type { ConnectChoice } from './Providers';
import { installTestTools, type TestTools } from './testing/installTestTools';
import { startTestProvider, type TestProvider } from './testing/startTestProvider';
import { executable, searchPath } from './tools';
import { UserProviders } from './UserProviders';

let folder: string;
let tools: TestTools;
let machine: Machine;
let shell: RecordingShell;
let providers: UserProviders;
/** What connecting reported. */
let reported: (string | null)[];
const listener = {
  onStatus: (text: string) => void reported.push(text),
  onPage: (url: string | null) => void reported.push(url),
};
const never = new AbortController().signal;
const choice = { model: '', stream: false, remember: false };

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'providers-'));
  mkdirSync(join(folder, 'temporary'));
  vi.stubEnv('TMPDIR', join(folder, 'temporary'));
  tools = installTestTools(folder);
  const environment = { ...process.env, HOME: folder, PATH: tools.folder, SECRET: 'of the program' };
  machine = { ...thisMachine, home: folder, environment };
  shell = new RecordingShell();
  shell.app.getPath = () => join(folder, 'data');
  providers = new UserProviders(shell, machine);
  reported = [];
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  rmSync(folder, { recursive: true, force: true });
});

/** Nothing runs on, and no temporary folder is left. */
async function expectNothingLeft(): Promise<void> {
  const processes = tools.getCalls().flatMap((call) => call.processes);
  expect(processes.length).toBeGreaterThan(0);
  await expect.poll(() => processes.filter(isProcessAlive)).toEqual([]);
  await expect.poll(() => readdirSync(join(folder, 'temporary'))).toEqual([]);
}

describe('A tool on the computer', () => {
  test.each<[ToolName, string[], string]>([
    ['codex', ['', 'gpt-test', 'gpt-small'], 'gpt-small'],
    ['claude', ['', 'sonnet', 'opus', 'haiku'], 'opus'],
    ['agy', ['', 'gemini-test-pro', 'gemini-test-flash'], ''],
  ])('%s signs in, lists its models and answers', async (provider, models, model) => {
    tools.change(provider, { isSignedIn: false });
    const connection = await providers.connect({ provider }, never, listener);
    expect(connection).toEqual({ provider, models });
    expect(reported).toContainEqual(expect.stringMatching(/^https:.*client_id=test&state=abc$/));
    const account = providers.activate(connection, { ...choice, model, remember: true });
    expect(await providers.signedIn(provider, never)).toBe(true);
    expect(await providers.ask(account, 'Game request: "a runner"', never, () => {})).toContain('"runner"');
    const call = tools.getCalls().at(-1)!;
    expect(call.args.includes('--model')).toBe(model !== '');
    expect(call.cwd).toMatch(/kelvaro-design-/);
    expect(call.environment).toContain('HOME');
    expect(call.environment).not.toContain('SECRET');
    await expectNothingLeft();

    expect(new UserProviders(shell, machine).getAccount()).toEqual(account);
    rmSync(join(tools.folder, provider));
    expect(new UserProviders(shell, machine).getAccount()).toBeNull();
  });

  test.each<[string, ToolName, string]>([
    ['finding out its version', 'codex', '--version'],
    ['finding out who is signed in', 'claude', 'auth'],
    ['listing its models', 'agy', 'models'],
    ['listing its models', 'codex', 'app-server'],
    ['designing a game', 'claude', '-p'],
  ])('can be canceled while %s (%s)', async (_phase, provider, command) => {
    tools.change(provider, { hangs: [command] });
    const cancel = new AbortController();
    const run = async () => {
      const connection = await providers.connect({ provider }, cancel.signal, listener);
      await providers.ask(connection, 'Game request: "a frog"', cancel.signal, () => {});
    };
    const outcome = expect(run()).rejects.toThrow();
    await expect.poll(() => tools.getCalls().at(-1)?.args[0]).toBe(command);
    cancel.abort();
    await outcome;
    await expectNothingLeft();
  });

  test('can be canceled while its user signs in, which leaves the browser alone', async () => {
    tools.change('agy', { isSignedIn: false, signInTime: null });
    const cancel = new AbortController();
    const outcome = expect(providers.connect({ provider: 'agy' }, cancel.signal, listener)).rejects.toThrow(
      'Sign-in did not finish.',
    );
    await expect.poll(() => reported.at(-1)).toMatch(/^https:/);
    cancel.abort();
    await outcome;
    expect(reported.at(-1)).toBeNull();
    await expectNothingLeft();
    const browser = tools.getCalls().at(-1)!.browser!;
    expect(isProcessAlive(browser)).toBe(true);
    process.kill(browser);
  });

  test('ends with the program', async () => {
    tools.change('claude', { hangs: ['-p'] });
    const library = join(folder, 'tools.mjs');
    const build = await rolldown({ input: join(import.meta.dirname, 'tools.ts'), platform: 'node' });
    await build.write({ file: library });
    const script = `import { cli } from ${JSON.stringify(library)};
      const [machine] = process.argv.slice(1).map((text) => JSON.parse(text));
      await cli(machine, 'claude', ['-p'], '', new AbortController().signal);`;
    const program = spawn(
      process.execPath,
      ['--input-type=module', '--eval', script, JSON.stringify(machine)],
      { stdio: 'ignore' },
    );
    await expect.poll(() => tools.getCalls().length).toBe(1);
    program.kill();
    await expectNothingLeft();
  });

  test('may think for five minutes in a chat', async () => {
    providers.activate(await providers.connect({ provider: 'claude' }, never, listener), choice);
    tools.change('claude', { hangs: ['-p'] });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const answer = providers.complete({ messages: [{ role: 'user', content: 'Hello' }], tools: [] }, never);
    await expect.poll(() => tools.getCalls().at(-1)?.args[0]).toBe('-p');
    vi.advanceTimersByTime(299_000);
    // If it was stopped by now, it ends before this.
    await providers.signedIn('claude', never);
    vi.advanceTimersByTime(1000);
    expect(await answer).toMatchObject({ error: { code: 'model-timeout' } });
    await expectNothingLeft();
  });

  test('says why it fails, and never what it has printed', async () => {
    const ask = (provider: ToolName, prompt: string) =>
      providers.ask({ provider, models: [''], model: '' }, prompt, never, () => {});
    for (const request of ['refuse 429', 'endless'])
      await expect(ask('claude', JSON.stringify(request))).rejects.toThrow(
        new Error('claude did not finish. Check your account and usage limits or reconnect.'),
      );
    tools.change('codex', { isSignedIn: false });
    await expect(ask('codex', '"a frog"')).rejects.toThrow('Use Sign in with ChatGPT in Codex first.');
    const long = `${'x'.repeat(200_000)}"a frog"`;
    expect(providers.fits({ provider: 'agy', models: [] }, long)).toBe(false);
    await expect(ask('agy', long)).rejects.toThrow('Could not start the assistant.');
    await expectNothingLeft();
  });

  test('is found where desktop programs miss it, and on Windows without its command script', () => {
    const place = (path: string): string => {
      mkdirSync(dirname(join(folder, path)), { recursive: true });
      writeFileSync(join(folder, path), '');
      chmodSync(join(folder, path), 0o755);
      return join(folder, path);
    };
    const local = place('.local/bin/claude');
    const environment = { PATH: ['', 'bin', join(folder, 'npm')].join(delimiter) };
    expect(searchPath({ ...machine, environment })[0]).toBe(join(folder, 'npm'));
    expect(executable({ ...machine, environment }, 'claude')).toEqual([local]);
    const windows = { ...machine, environment, platform: 'win32' };
    place('npm/codex.cmd');
    const script = place('npm/node_modules/@openai/codex/bin/codex.js');
    expect(executable(windows, 'codex')).toBeNull();
    const node = place('.local/bin/node.exe');
    expect(executable(windows, 'codex')).toEqual([node, script]);
    expect(executable(windows, 'node')).toBeNull();
  });
});

describe('A tool that is missing or outdated', () => {
  let served: Buffer;
  let announced: boolean;
  const server = createServer((request, response) => {
    if (request.url === '/moved') return response.writeHead(302, { location: '/client' }).end();
    if (announced) response.setHeader('content-length', served.length);
    response.write(served);
    return response.end();
  });
  const installed = () => join(folder, '.kelvaro/assistants/test-x64/claude/2.2.0');

  const offer = (path: string, sha512: string, member?: string): UserProviders => {
    const { port } = server.address() as AddressInfo;
    const entry = { version: '2.2.0', url: `http://localhost:${port}${path}`, sha512, member };
    const clients: AssistantClients = { claude: { 'test-x64': entry } };
    return new UserProviders(shell, { ...machine, clients, platform: 'test', arch: 'x64' });
  };
  const digest = () => createHash('sha512').update(served).digest('hex');

  beforeEach(async () => {
    tools.change('claude', { version: '2.1.99' });
    const archived = join(folder, 'package');
    mkdirSync(archived);
    const newer = readFileSync(join(tools.folder, 'claude'));
    writeFileSync(join(archived, 'client'), newer);
    writeFileSync(join(archived, 'empty'), '');
    served = execFileSync('tar', ['-czf', '-', '-C', folder, 'package'], {
      env: { PATH: process.env['PATH'] },
    });
    announced = true;
    await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  });
  afterEach(() => void server.close());

  test('is replaced by the pinned build, which then comes first', async () => {
    const own = offer('/client', digest(), 'package/client');
    await own.connect({ provider: 'claude' }, never, listener);
    expect(reported).toEqual(
      expect.arrayContaining(['Downloading…', 'Downloading · 99%', 'Preparing sign-in…', 'Loading models…']),
    );
    expect(readdirSync(installed())).toEqual(['claude']);
    announced = false;
    rmSync(installed(), { recursive: true });
    await own.connect({ provider: 'claude' }, never, listener);
    expect(reported).toContain('Downloading · 0 MB');
  });

  test.each([
    ['another file', '/client', 'package/client', 'The download did not match the published checksum.'],
    ['a redirect', '/moved', 'package/client', 'Setup could not finish.'],
    ['an archive without it', '/client', 'package/other', 'Setup could not finish.'],
    ['an empty file', '/client', 'package/empty', 'Setup could not finish.'],
  ])('%s is not installed', async (name, path, member, message) => {
    const own = offer(path, name === 'another file' ? '0'.repeat(128) : digest(), member);
    await expect(own.connect({ provider: 'claude' }, never, listener)).rejects.toThrow(message);
    expect(readdirSync(installed())).toEqual([]);
  });

  test('needs a pinned build for this system, or the user to install it', async () => {
    const clients = { claude: { 'other-x64': { version: '2.2.0', url: '', sha512: '' } } };
    const other = new UserProviders(shell, { ...machine, clients });
    await expect(other.connect({ provider: 'claude' }, never, listener)).rejects.toThrow(
      'Automatic setup is available on macOS and Windows x64. You can also use an API key.',
    );
    await expect(providers.connect({ provider: 'claude' }, never, listener)).rejects.toThrow(
      'Install the program "claude" in its current version, then connect again.',
    );
    expect(existsSync(join(folder, '.kelvaro'))).toBe(false);
  });
});

describe('An API', () => {
  let service: TestProvider;
  const api = (changes = {}): ConnectChoice => ({
    ...{ provider: 'api', service: 'custom', endpoint: service.url, key: service.key },
    ...changes,
  });

  beforeEach(async () => {
    // Node.js reads additional certificates only when it starts.
    vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
    service = await startTestProvider(folder);
  });
  afterEach(() => service.stop());

  test('answers, and reports what it is building while it streams', async () => {
    const connection = await providers.connect(api(), never, listener);
    expect(connection.models).toEqual(['gpt-test', 'small/chat:free']);
    const progress: unknown[] = [];
    for (const stream of [false, true]) {
      const account = providers.activate(connection, { ...choice, model: 'gpt-test', stream });
      const reply = await providers.ask(account, 'Game request: "a runner"', never, (each) =>
        progress.push(each),
      );
      expect(JSON.parse(reply.slice(reply.indexOf('{')))).toMatchObject({ mode: 'runner' });
      expect(progress.length > 0).toBe(stream);
    }
    expect(progress.at(-1)).toEqual({
      message: 'Building Frog runner…',
      draft: { title: 'Frog runner', mode: 'runner', sky: '#88ccff', search: 'bee' },
    });
    expect(service.problems).toEqual([]);
  });

  test('refuses in words for the user, without the key', async () => {
    const connection = await providers.connect(api(), never, listener);
    const account = providers.activate(connection, { ...choice, model: 'gpt-test' });
    const ask = (request: string, changes = {}) =>
      providers.ask({ ...account, ...changes }, JSON.stringify(request), never, () => {});
    const cases: [() => Promise<unknown>, string][] = [
      [() => ask('refuse 402'), 'API error 402. Your account has no credits left.'],
      [() => ask('refuse 429'), 'API error 429. Check your quota and retry later.'],
      [
        () => ask('refuse 503'),
        'API error 503. The provider could not complete the request. Retry later or turn off streaming.',
      ],
      [() => ask('endless'), 'API response too large.'],
      [() => ask('endless', { stream: true }), 'API response too large.'],
      [() => ask('a frog', { key: 'wrong' }), 'API error 401. Check your key and model access.'],
      [() => ask('a frog', { model: 'other' }), 'API error 404. Check your model and endpoint.'],
      [() => ask('a frog', { key: 'a b c d' }), 'Choose a model and check your API key.'],
      [
        () => ask('a frog', { endpoint: 'https://localhost:1' }),
        'Cannot reach the API. Check the endpoint, connection and timeout.',
      ],
      [() => providers.connect(api({ key: 'abc' }), never, listener), 'Paste your API key without spaces.'],
      [
        () => providers.connect(api({ key: 'wrong' }), never, listener),
        'Access denied. Create a key with model access or paste a different key.',
      ],
      [() => providers.connect(api({ service: 'constructor' }), never, listener), 'Choose an API provider.'],
      // Its redirect would take the key elsewhere.
      [
        () => providers.connect(api({ endpoint: new URL('/moved', service.url).href }), never, listener),
        'Could not reach the provider. Check the URL and try again.',
      ],
    ];
    for (const [run, message] of cases) await expect(run()).rejects.toMatchObject({ message });
  });

  test('continues a chat with tools, streamed or not', async () => {
    const connection = await providers.connect(api(), never, listener);
    const tool = { name: 'create_scene', description: 'Creates a scene.', parameters: { type: 'object' } };
    const tools: ChatTool[] = [{ type: 'function', function: tool }];
    const complete = (...messages: ChatMessage[]) => providers.complete({ messages, tools }, never);
    const question: ChatMessage = { role: 'user', content: 'Add two scenes' };
    for (const stream of [false, true]) {
      providers.activate(connection, { ...choice, model: 'gpt-test', stream });
      service.script = ({ messages }) =>
        messages.at(-1)?.role === 'tool'
          ? { content: 'Done.' }
          : { content: 'On it.', calls: ['A', 'B'].map((name) => ['create_scene', { name }]) };
      const first = await complete(question);
      expect(first).toMatchObject({
        reply: {
          content: 'On it.',
          tool_calls: [
            { id: 'call_0', type: 'function', function: { name: 'create_scene', arguments: '{"name":"A"}' } },
            { id: 'call_1', type: 'function', function: { name: 'create_scene', arguments: '{"name":"B"}' } },
          ],
        },
      });
      if (!('reply' in first)) return;
      const results = first.reply.tool_calls!.map(
        ({ id }): ChatMessage => ({ role: 'tool', tool_call_id: id, content: '{"success":true}' }),
      );
      expect(await complete(question, first.reply, ...results)).toEqual({
        reply: { role: 'assistant', content: 'Done.' },
      });
    }
    expect(service.problems).toEqual([]);

    // The events of the stream take many times as much.
    const content = 'word'.repeat(50_000);
    service.script = () => ({ content });
    expect(await complete(question)).toEqual({ reply: { role: 'assistant', content } });

    service.script = () => ({ content: 'Half a sen', breaksOff: true });
    expect(await complete(question)).toMatchObject({ error: { code: 'provider-unavailable' } });

    const refusals: [number, string, string][] = [
      [400, "This model's maximum context length is 8192 tokens", 'context-too-large'],
      [400, 'The request exceeds the available context size, try increasing it', 'context-too-large'],
      [413, 'Request too large for model: limit 6000, requested 9000', 'context-too-large'],
      [400, `Bad word: ${'word'.repeat(5000)}`, 'api-error-400'],
      [429, 'Slow down', 'provider-unavailable'],
      [503, '', 'provider-unavailable'],
      [401, 'Incorrect API key', 'api-error-401'],
    ];
    for (const isEndless of [false, true])
      for (const [status, message, code] of refusals) {
        service.script = () => ({ status, message, isEndless });
        expect(await complete(question)).toMatchObject({ error: { code } });
        await expect.poll(service.getOpen).toBe(0);
      }
    providers.forget();
    expect(await complete(question)).toMatchObject({ error: { code: 'not-connected' } });
  });

  test('is left at once when the user cancels', async () => {
    const connection = await providers.connect(api(), never, listener);
    for (const stream of [false, true]) {
      const account = providers.activate(connection, { ...choice, model: 'gpt-test', stream });
      const cancel = new AbortController();
      const outcome = expect(
        providers.ask(account, '"a slow frog"', cancel.signal, () => {}),
      ).rejects.toThrow('Cannot reach the API.');
      await expect.poll(() => service.prompts.length).toBe(stream ? 2 : 1);
      cancel.abort();
      await outcome;
      await expect.poll(service.getOpen).toBe(0);
    }
  });

  test('has its key remembered only if the user wants that, and encrypted', async () => {
    const connection = await providers.connect(api(), never, listener);
    const file = join(folder, 'data/assistant.json');
    const remember = { ...choice, model: 'gpt-test', remember: true };
    const restart = () => new UserProviders(shell, machine).getAccount();
    expect(() => providers.activate(connection, remember)).toThrow('Cannot save these settings.');
    expect(providers.getAccount()).toBeNull();
    providers.activate(connection, { ...remember, remember: false });
    expect([providers.getAccount()?.key, restart()]).toEqual([service.key, null]);
    const getStates = () => [providers, new UserProviders(shell, machine)].map((each) => each.getState());
    expect(getStates()).toEqual(['connected', 'connection lost']);

    Object.assign(shell, { platform: 'darwin' });
    const account = providers.activate(connection, remember);
    expect(restart()).toEqual(account);
    expect(readFileSync(file, 'utf8')).not.toContain(service.key);
    const summary = JSON.stringify(providers.describe(account));
    expect(summary).toContain(new URL(service.url).host);
    expect(summary).not.toMatch(/\/v1|sk-test/);
    shell.secrets.decrypt = () => {
      throw new Error('The key has changed.');
    };
    expect(restart()).toBeNull();
    providers.forget();
    expect([providers.getAccount(), existsSync(file)]).toEqual([null, false]);
    expect(getStates()).toEqual(['not connected', 'not connected']);
  });
});

test.each([
  ['https://api.example', 'https://api.example/v1/chat/completions'],
  ['https://api.example/api/v1/', 'https://api.example/api/v1/chat/completions'],
  ['https://api.example/chat/completions', 'https://api.example/chat/completions'],
  ['api.example', 'Enter a valid HTTPS endpoint.'],
  ['http://api.example', 'Use an HTTPS endpoint without credentials or query parameters.'],
  ['https://me:word@api.example', 'Use an HTTPS endpoint without credentials or query parameters.'],
  ['https://api.example/v1?key=1', 'Use an HTTPS endpoint without credentials or query parameters.'],
])('the endpoint %s becomes %s', (endpoint, expected) => {
  const normalize = () => endpointUrl(endpoint).href;
  if (expected.startsWith('https:')) expect(normalize()).toBe(expected);
  else expect(normalize).toThrow(expected);
});

test('comments between the events of a stream cost no time', async () => {
  const events = ': working\n'.repeat(90_000) + 'data: {}\n'.repeat(300_000);
  const last = { delta: { content: 'Hello' }, finish_reason: 'stop' };
  vi.stubGlobal('fetch', async () => new Response(`${events}data: ${JSON.stringify({ choices: [last] })}\n`));
  const options = { endpoint: 'https://ai.example', key: 'test', model: 'gpt-test', stream: true };
  const reply = await chat(options, { messages: [], tools: [] }, never);
  expect(reply).toEqual({ role: 'assistant', content: 'Hello' });
});

test('half an emoji, of a text that was shortened, does not make the service refuse the chat', async () => {
  const last = { message: { content: 'Hello' }, finish_reason: 'stop' };
  const fetch = vi.fn(async (_url: string, { body }: { body: string }) => {
    expect(JSON.parse(body).messages[0].content).toBe('Hi \ufffd');
    return new Response(JSON.stringify({ choices: [last] }));
  });
  vi.stubGlobal('fetch', fetch);
  const options = { endpoint: 'https://ai.example', key: 'test', model: 'gpt-test' };
  await chat(options, { messages: [{ role: 'user', content: 'Hi \ud83d' }], tools: [] }, never);
  expect(fetch).toHaveBeenCalledOnce();
});

test('calls that nobody could read do not get into the chat', async () => {
  const called = (name?: unknown, args?: unknown) => ({ id: 'a', function: { name, arguments: args } });
  const tool_calls = [null, { id: 'a' }, called(), called(''), called('add', { x: 1 }), called('list')];
  const choices = [{ message: { content: null, tool_calls }, finish_reason: 'tool_calls' }];
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ choices })));
  const options = { endpoint: 'https://ai.example', key: 'test', model: 'gpt-test' };
  const reply = await chat(options, { messages: [], tools: [] }, never);
  expect(reply.tool_calls).toEqual([called('add', '{"x":1}'), called('list', '{}')]);
});

describe('What services answer differently', () => {
  const options = { endpoint: 'https://ai.example', key: 'test', model: 'gpt-test' };
  const read = (body: string) => {
    vi.stubGlobal('fetch', async () => new Response(body));
    return chat(options, { messages: [], tools: [] }, never);
  };
  const stream = (...events: object[]) =>
    read(
      [...events.map((event) => JSON.stringify(event)), '[DONE]'].map((data) => `data: ${data}\n\n`).join(''),
    );
  const streamCalls = (...parts: object[]) =>
    stream(...parts.map((part) => ({ choices: [{ delta: { tool_calls: [part] } }] })));

  const whole = (name: string, others: object) => ({ function: { name, arguments: `"${name}"` }, ...others });
  const part = (text: string, others: object) => ({ index: 0, function: { arguments: text }, ...others });
  test.each<[string, object[]]>([
    ['with one index for all', [whole('A', { index: 0, id: 'a' }), whole('B', { index: 0, id: 'b' })]],
    ['with one index and no ids', [whole('A', { index: 0, id: '' }), whole('B', { index: 0, id: '' })]],
    ['without an index', [whole('A', {}), whole('B', {})]],
    [
      'in parts that each have another id',
      [
        { index: 0, id: 'a', function: { name: 'A', arguments: '' } },
        part('"A', { id: 'b' }),
        part('"', { id: 'c' }),
        whole('B', { index: 1 }),
      ],
    ],
  ])('several calls, %s', async (_, parts) => {
    const { tool_calls } = await streamCalls(...parts);
    expect(tool_calls?.map((call) => call.function)).toEqual([
      { name: 'A', arguments: '"A"' },
      { name: 'B', arguments: '"B"' },
    ]);
  });

  test('a list with the thoughts of the model before its text', async () => {
    const thoughts = { type: 'thinking', thinking: [{ type: 'text', text: 'Hm.' }] };
    const content = [thoughts, { type: 'text', text: 'Hello' }];
    const expected = { role: 'assistant', content: 'Hello' };
    expect(await read(JSON.stringify({ choices: [{ message: { content } }] }))).toEqual(expected);
    const deltas = [[thoughts], 'Hel', [{ type: 'text', text: 'lo' }]].map((each) => ({
      delta: { content: each },
    }));
    expect(await stream(...deltas.map((choice) => ({ choices: [choice] })))).toEqual(expected);
  });

  const half = { choices: [{ delta: { content: 'First, ' } }] };
  const failed = { delta: { content: '' }, message: { content: 'First, ' }, finish_reason: 'error' };
  test.each<[object, string]>([
    [{ error: { code: 402, message: 'Insufficient credits' } }, 'api-error-402'],
    [{ error: { code: 429, message: 'Rate limited' } }, 'provider-unavailable'],
    [{ error: { code: 400, metadata: { raw: 'maximum context length is 8192' } } }, 'context-too-large'],
    [{ error: { code: 'server_error' }, choices: [failed] }, 'provider-unavailable'],
    [{ choices: [{ ...failed, error: { code: 403 } }] }, 'api-error-403'],
    [{ choices: [failed] }, 'provider-unavailable'],
  ])('an error with status 200: %j', async (answer, code) => {
    for (const run of [() => read(JSON.stringify(answer)), () => stream(answer), () => stream(half, answer)])
      await expect(run()).rejects.toMatchObject({ code });
  });
});

test('only the sign-in page of the provider is found in what a tool prints', () => {
  const page = 'https://claude.ai/oauth/authorize?client_id=1&state=2';
  const find = (text: string) => signInPage('claude', text);
  expect(find(`Open \x1b[4m${page}\x1b[0m`)).toBe(page);
  expect(find(`See https://claude.ai/help or "${page}" \n${page}\n`)).toBe(page);
  const others = [
    page,
    `${page.replace('claude.ai', 'claude.ai.example')}\n`,
    `${page.replace('claude.ai', 'me@claude.ai')}\n`,
    `${page.replace('&state=2', '')}\n`,
    `${page.replace('/oauth', '/help')}\n`,
  ];
  expect(others.map(find)).toEqual(others.map(() => null));
});

test('models are found in a list for people', () => {
  expect(
    googleModels('Gemini models\n  • \x1b[1mGemini-3-pro\x1b[0m (gemini-old)\n│gpt-5:free│\nmy-gemini-x'),
  ).toEqual(['Gemini-3-pro', 'gpt-5:free']);
});
