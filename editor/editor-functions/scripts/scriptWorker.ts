/** The side of a script that runs in the sandbox. */

export type MessageToWorker =
  | { type: 'start'; code: string; functionNames: string[]; maxCalls: number; maxLogLines: number }
  | { type: 'result'; json: string }
  | { type: 'failure'; message: string };

export interface ScriptError {
  name: string;
  message: string;
  lineNumber: number | null;
}

export type MessageFromWorker =
  | { type: 'call'; name: string; json: string | undefined }
  | { type: 'log'; line: string }
  | { type: 'end'; json?: string; error?: ScriptError; droppedLogLines: number };

/** The sandbox gets the source text of this function, so it can use nothing else of the page, imports included. */
export function serveScript(port: MessagePort): void {
  const builtIns =
    /^(Object|Function|Array|Number|Boolean|String|Symbol|BigInt|Date|RegExp|Promise|Proxy|Reflect|JSON|Math|Intl|Iterator|(Weak)?(Map|Set)|WeakRef|(Aggregate|Eval|Range|Reference|Syntax|Type|URI)?Error|ArrayBuffer|DataView|(Big)?(Int|Uint|Float)\d+(Clamped)?Array|parse(Int|Float)|is(NaN|Finite)|(en|de)codeURI(Component)?|eval)$/;
  // Scripts may test for these, so they are undefined instead of undeclared.
  const hiddenNames =
    'window, self, globalThis, global, document, navigator, location, fetch, XMLHttpRequest, WebSocket, Worker, importScripts, localStorage, sessionStorage, indexedDB, require, process, module, exports';
  const post = (message: MessageFromWorker) => port.postMessage(message);
  const { stringify, parse } = JSON;
  let running: { name: string; resolve(result: unknown): void; reject(error: Error): void } | null = null;
  let droppedLogLines = 0;

  function toText(value: unknown): string {
    try {
      return typeof value === 'string' ? value : (stringify(value) ?? '');
    } catch {
      return String(value);
    }
  }

  function fail(thrown: unknown, syntaxErrorLine?: number): void {
    const { name, message, stack } = Object(thrown) as Partial<Error>;
    const lineNumber = syntaxErrorLine || Number(/\bjs_code:(\d+)/.exec(String(stack))?.[1]) || null;
    post({
      type: 'end',
      error: { name: String(name), message: toText(message ?? thrown), lineNumber },
      droppedLogLines,
    });
  }

  function start({ code, functionNames, maxCalls, maxLogLines }: MessageToWorker & { type: 'start' }): void {
    let callsCount = 0;
    // Refusals are thrown at once, so that a loop which awaits nothing ends there.
    const makeFunction = (name: string) => (args: unknown) => {
      if (running)
        throw new Error(
          `Called "${name}" while "${running.name}" is still running. Editor functions run sequentially: \`await\` every call (no Promise.all).`,
        );
      if (callsCount >= maxCalls)
        throw new Error(
          `The script made more than ${maxCalls} function calls — it was stopped. Split the work into smaller scripts.`,
        );
      post({ type: 'call', name, json: stringify(args) });
      callsCount++;
      return new Promise((resolve, reject) => {
        running = { name, resolve, reject };
      });
    };
    let logLinesCount = 0;
    const makeLogger =
      (prefix: string) =>
      (...values: unknown[]) => {
        if (++logLinesCount > maxLogLines) droppedLogLines++;
        else post({ type: 'log', line: prefix + values.map(toText).join(' ') });
      };
    const functions = Object.fromEntries(functionNames.map((name) => [name, makeFunction(name)]));
    const scriptConsole = {
      log: makeLogger(''),
      info: makeLogger(''),
      warn: makeLogger('[warning] '),
      error: makeLogger('[error] '),
    };

    // The wrapper stays on the first line, so that line numbers are those of the script. A syntax error is left
    // uncaught, because only the error event knows its line.
    const parameters = `functions, console, { ${functionNames.join(', ')} }, ${hiddenNames}`;
    // biome-ignore lint/security/noGlobalEval: running the script is what the sandbox is for
    const evaluate = eval;
    const makeScript = evaluate(
      `(${parameters}) => async function () { 'use strict'; ${code}\n}\n//# sourceURL=js_code`,
    );
    const script: () => Promise<unknown> = makeScript(functions, scriptConsole, functions);
    script()
      .then((value) => post({ type: 'end', json: stringify(value), droppedLogLines }))
      .catch(fail);
  }

  port.onmessage = ({ data }: MessageEvent<MessageToWorker>) => {
    if (data.type === 'start') return start(data);
    const call = running;
    running = null;
    if (data.type === 'result') call?.resolve(parse(data.json));
    else
      call?.reject(
        Object.assign(new Error(data.message), { name: 'FunctionCallFailedError', functionName: call.name }),
      );
  };
  addEventListener('error', (event) => {
    event.preventDefault();
    fail(event.error, event.lineno);
  });

  // Only the language itself is left. The sandbox doesn't depend on this: it has no network or storage to give.
  for (let scope = globalThis; scope !== Object.prototype; scope = Object.getPrototypeOf(scope))
    for (const name of Object.getOwnPropertyNames(scope))
      if (!builtIns.test(name)) Reflect.deleteProperty(scope, name);
}
