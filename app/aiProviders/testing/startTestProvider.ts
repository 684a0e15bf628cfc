/*
 * Runs a local HTTPS server that speaks the Chat Completions protocol, so that a client can be
 * tested without a real service. A request must bear the key and is then routed by its method and
 * URL: chats with tools go to the test's `script`, other prompts to the scripted model. A failed
 * check throws a `Refusal`, which the handler's catch block records in `problems` and turns into
 * an error response. The handler and the returned object share their arrays, so a test can read
 * what has arrived while the server runs.
 */
import { writeFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { generate } from 'selfsigned';
import { answer } from './scriptedModel.mjs';
import { findToolChatProblem, sendToolChatReply, type ToolChat, type ToolChatReply } from './toolChats';

export interface TestProvider {
  /** The base URL that users type. */
  url: string;
  /** The only one that is accepted. */
  key: string;
  /** The file for `NODE_EXTRA_CA_CERTS`, which a program reads when it starts. */
  certificate: string;
  /** The prompts so far. */
  prompts: string[];
  /** What is wrong with requests that were refused, though the test didn't ask for it. */
  problems: string[];
  /** The chats with tools so far, each as the model got it. */
  chats: ToolChat[];
  /** What the model answers to chats with tools. */
  script: (chat: ToolChat) => ToolChatReply;
  /** The requests that are being answered. */
  getOpen(): number;
  stop(): Promise<void>;
}

interface ChatRequest {
  model?: unknown;
  stream?: unknown;
  messages?: { role?: unknown; content?: unknown }[];
  tools?: ToolChat['tools'];
}

/**
 * Served as it stands, with `gpt-test` twice, by `/v1/models`. A completion may name any of these;
 * another name gets a 404.
 */
const models = ['gpt-test', 'gpt-test', 'text-embedding-test', 'whisper-test', 'small/chat:free'];
const roles = ['system', 'user', 'assistant'];
const largestRequest = 2_000_000;

class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

/**
 * A service of the Chat Completions protocol on this computer. It refuses what real ones refuse. `scriptedModel.mjs`
 * says what it answers to which request.
 */
export async function startTestProvider(folder: string): Promise<TestProvider> {
  // Clients compare the host with the alternative names, where type 2 is a DNS name. The
  // certificate signs itself, so a client must be given the file to accept it.
  const made = await generate([{ name: 'commonName', value: 'localhost' }], {
    keySize: 2048,
    extensions: [{ name: 'subjectAltName', altNames: [{ type: 2, value: 'localhost' }] }],
  });
  const certificate = join(folder, 'provider.pem');
  writeFileSync(certificate, made.cert);

  const key = 'sk-test-0123456789abcdef';
  const prompts: string[] = [];
  const problems: string[] = [];
  let open = 0;
  // `Object.assign` below extends and returns this same object. The handler reads
  // `provider.script` for each chat, so a test can replace it at any time.
  const provider: Pick<TestProvider, 'chats' | 'script'> = {
    chats: [],
    script: () => ({ content: 'Hello.' }),
  };
  const server = createServer({ cert: made.cert, key: made.private }, async (request, response) => {
    open++;
    // `close` also comes when the client breaks the connection, so aborted requests leave the
    // count too.
    response.once('close', () => open--);
    try {
      if (request.headers.authorization !== `Bearer ${key}`) throw new Refusal(401, 'Incorrect API key.');
      if (request.method === 'GET' && request.url === '/v1/models')
        return void response.end(JSON.stringify({ object: 'list', data: models.map((id) => ({ id })) }));
      if (request.url === '/moved/models')
        return void response.writeHead(302, { location: '/v1/models' }).end();
      if (request.method !== 'POST' || request.url !== '/v1/chat/completions')
        throw new Refusal(404, `Unknown request: ${request.method} ${request.url}`);
      const { messages = [], tools, isStreamed } = await readRequest(request);
      // An empty list counts as tools here, and `findToolChatProblem` then refuses it.
      if (tools) {
        const chat = { messages, tools } as ToolChat;
        const problem = findToolChatProblem(chat);
        if (problem) throw new Refusal(400, problem);
        provider.chats.push(chat);
        // The `await` keeps a failure of the script or the sending inside this `try`.
        return await sendToolChatReply(response, provider.script(chat), isStreamed);
      }
      const prompt = checkPrompt(messages);
      prompts.push(prompt);
      await reply(response, prompt, isStreamed);
    } catch (error) {
      // Errors other than a `Refusal`, such as a body that isn't JSON, have no status and become a
      // 500.
      const { status = 500, message } = error as Refusal;
      problems.push(message);
      // Services repeat what they were sent.
      const body = { error: { message: `${message} (${request.headers.authorization})` } };
      response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
    }
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  return Object.assign(provider, {
    url: `https://localhost:${(server.address() as AddressInfo).port}/v1`,
    key,
    certificate,
    prompts,
    problems,
    getOpen: () => open,
    stop: () =>
      new Promise<void>((resolve) => {
        // `close` takes no new connections but waits for the open ones, so those are cut next.
        // Otherwise an answer that never ends would hold up the stop.
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  });
}

async function readRequest(request: IncomingMessage): Promise<ChatRequest & { isStreamed: boolean }> {
  let body = '';
  // Decoding in the stream keeps a character whole when its bytes are split between two chunks.
  for await (const chunk of request.setEncoding('utf8')) body += chunk;
  if (request.headers['content-type'] !== 'application/json') throw new Refusal(400, 'Send JSON.');
  if (body.length > largestRequest) throw new Refusal(413, 'The request is too large.');
  // Whatever isn't named here lands in `others` and is refused: a `temperature`, for example, gets
  // a 400.
  const { model, stream = false, messages, tools, ...others } = JSON.parse(body) as ChatRequest;
  if (typeof model !== 'string' || !models.includes(model)) throw new Refusal(404, `No model ${model}.`);
  if (typeof stream !== 'boolean') throw new Refusal(400, '`stream` must be true or false.');
  const [unknown] = Object.keys(others);
  if (unknown) throw new Refusal(400, `Unknown parameter: ${unknown}.`);
  return { messages, tools, isStreamed: stream };
}

/** Requests without tools hold one prompt. */
function checkPrompt(messages: NonNullable<ChatRequest['messages']>): string {
  for (const { role, content } of messages)
    if (!roles.includes(role as string) || typeof content !== 'string' || !content)
      throw new Refusal(400, 'Invalid message.');
  const last = messages.at(-1);
  // Also refuses an empty list, which has no last message.
  if (last?.role !== 'user') throw new Refusal(400, 'The last message must be of the user.');
  return last.content as string;
}

async function reply(response: ServerResponse, prompt: string, isStreamed: boolean): Promise<void> {
  const { text, time, status } = answer(prompt);
  // A refusal that the prompt asks for, such as "refuse 429", is answered here and not thrown, so
  // it stays out of `problems`.
  if (status !== 200) {
    const headers = { 'content-type': 'application/json' };
    return void response.writeHead(status, headers).end(JSON.stringify({ error: { message: prompt } }));
  }
  if (!isStreamed) {
    await delay(time);
    const choice = { index: 0, message: { role: 'assistant', content: text }, finish_reason: 'stop' };
    return void response.end(JSON.stringify({ object: 'chat.completion', choices: [choice] }));
  }
  response.writeHead(200, { 'content-type': 'text/event-stream' });
  // A line that starts with a colon is a comment in an event stream, which clients must skip.
  response.write(': keep-alive\n\n');
  // The `u` flag keeps an emoji whole and `s` lets a piece hold line breaks. A text of 30
  // characters gives pieces of 12, 12 and 6.
  const pieces = text.match(/.{1,12}/gsu) ?? [];
  for (const content of pieces) {
    // Spreads the time over the pieces: 20,000 ms and 10 pieces make 2,000 ms before each.
    if (time) await delay(time / pieces.length);
    if (response.destroyed) return;
    response.write(`data: ${JSON.stringify({ choices: [{ index: 0, delta: { content } }] })}\n\n`);
  }
  response.end('data: [DONE]\n\n');
}
