/** What the stand-ins of the command-line tools have in common. */
import { spawn } from 'node:child_process';
import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as delay } from 'node:timers/promises';
import { answer } from '../scriptedModel.mjs';

const folder = process.env['TEST_TOOLS'] ?? '';
delete process.env['TEST_TOOLS'];

/** @typedef {import('../installTestTools').TestTool} TestTool */

/**
 * @typedef {object} Tool
 * @property {() => TestTool} getState
 * @property {() => void} signIn
 * @property {(prompt?: string) => Promise<void>} design Prints the answer to a prompt, which is read if it isn't given.
 * @property {(page: string) => Promise<void>} logIn Prints the page and waits for the user.
 */

/** @type {(program: string, commands: Record<string, (tool: Tool, rest: string[]) => unknown>) => Promise<void>} */
export async function runTool(program, commands) {
  const stateFile = join(folder, `${program}.json`);
  const args = process.argv.slice(2);
  /** @returns {TestTool} */
  const getState = () => JSON.parse(readFileSync(stateFile, 'utf8'));
  // The real tools are started by a script, too.
  const worker = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'], { stdio: 'inherit' });
  let input = '';
  /** @type {number | undefined} */
  let browser;
  const record = () => {
    const environment = Object.keys(process.env).sort();
    const processes = [process.pid, worker.pid];
    const call = { program, args, input, cwd: process.cwd(), environment, processes, browser };
    const file = join(folder, 'calls', `${started}-${process.pid}`);
    writeFileSync(join(folder, `${process.pid}.part`), JSON.stringify(call));
    renameSync(join(folder, `${process.pid}.part`), file);
  };
  const started = Date.now();
  record();
  console.error(getState().complaint);

  /** @type {Tool} */
  const tool = {
    getState,
    signIn: () => writeFileSync(stateFile, JSON.stringify({ ...getState(), isSignedIn: true })),
    async design(prompt) {
      input = await text(process.stdin);
      record();
      const reply = answer(prompt ?? input);
      await delay(reply.time);
      if (reply.status !== 200) process.exitCode = 1;
      else console.log(reply.text);
    },
    async logIn(page) {
      const { signInTime } = getState();
      if (signInTime === null) {
        browser = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60_000)'], { stdio: 'ignore' }).pid;
        record();
        // The scripts of the real tools pass it on.
        process.on('SIGTERM', () => {
          worker.kill();
          process.exit();
        });
      }
      console.log(`Open this page to sign in: ${page}\nWaiting…`);
      await delay(signInTime ?? 2 ** 30);
      tool.signIn();
    },
  };
  const name = Object.keys(commands).find((each) => `${args.join(' ')} `.startsWith(`${each} `));
  if (getState().hangs.includes(args[0] ?? '')) await delay(2 ** 30);
  else if (args[0] === '--version') console.log(`${program} ${getState().version} (test)`);
  else if (name === undefined) {
    console.error(`Unknown arguments: ${args.join(' ')}`);
    process.exitCode = 2;
  } else await commands[name]?.(tool, args.slice(name.split(' ').length));
  worker.kill();
  process.exit();
}

/**
 * Takes "--model" and its value away.
 * @param {string[]} args
 */
export function withoutModel(args) {
  const index = args.indexOf('--model');
  return index < 0 ? args : args.toSpliced(index, 2);
}

/**
 * @param {string[]} args
 * @param {string[]} expected
 */
export function expectArguments(args, expected) {
  if (JSON.stringify(withoutModel(args)) === JSON.stringify(expected)) return;
  console.error(`Unknown arguments: ${args.join(' ')}`);
  process.exit(2);
}
