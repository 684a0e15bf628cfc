import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

export interface TestTool {
  version: string;
  isSignedIn: boolean;
  /** When the user finishes the sign-in: 0 is at once; null is never. */
  signInTime: number | null;
  /** The commands, by their first argument, that never end: "--version", "login", "models"… */
  hangs: string[];
  /** What the tool prints to its error stream, as it does with credentials. */
  complaint: string;
}

export interface ToolCall {
  program: string;
  args: string[];
  input: string;
  /** The folder that it ran in. */
  cwd: string;
  environment: string[];
  /** The ids of the tool, and of the program that the tool has started to do the work. */
  processes: number[];
  /** The browser that a sign-in has opened. */
  browser?: number;
}

export interface TestTools {
  /** Must come first in the search path, before any real tools. */
  folder: string;
  change(program: 'codex' | 'claude' | 'agy', changes: Partial<TestTool>): void;
  getCalls(): ToolCall[];
}

const initial: TestTool = {
  version: '9.0.0',
  isSignedIn: true,
  signInTime: 0,
  hangs: [],
  complaint: 'token=secret-of-the-tool',
};

/** Writes scripts that behave as the command-line tools of AI providers. They take the same arguments, and no others. */
export function installTestTools(folder: string): TestTools {
  const tools = join(folder, 'tools');
  const calls = join(tools, 'calls');
  mkdirSync(calls, { recursive: true });
  const getState = (program: string): string => join(tools, `${program}.json`);
  for (const program of ['codex', 'claude', 'agy']) {
    const script = pathToFileURL(join(import.meta.dirname, 'tools', `${program}.mjs`)).href;
    const lines = [
      `#!${process.execPath}`,
      `process.env.TEST_TOOLS = ${JSON.stringify(tools)};`,
      `import(${JSON.stringify(script)});`,
    ];
    writeFileSync(join(tools, program), lines.join('\n'), { mode: 0o755 });
    writeFileSync(getState(program), JSON.stringify(initial));
  }
  return {
    folder: tools,
    change(program, changes) {
      const state = JSON.parse(readFileSync(getState(program), 'utf8'));
      writeFileSync(getState(program), JSON.stringify({ ...state, ...changes }));
    },
    getCalls: () =>
      readdirSync(calls)
        .sort()
        .map((name) => JSON.parse(readFileSync(join(calls, name), 'utf8'))),
  };
}
