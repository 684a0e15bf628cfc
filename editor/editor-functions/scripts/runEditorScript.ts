/*
 * Runs a script in a sandbox and carries out, on the page's side, the editor functions that it
 * calls. After the start message, each call message launches one function and its answer goes back
 * through the same port, one call at a time. An end message, an invalid message or the timer
 * settles the run. Then the port is silenced, a call still running is awaited, and the sandbox is
 * closed. Everything is gathered in one `ScriptRun`, which `callFunction` also writes to.
 */
import type { EditorFunctionResult } from '../model/EditorFunction';
import { didResultModifyProject, failure, getErrorMessage } from '../model/results';
import { notCallableFromScriptsToolNames } from '../model/toolNames';
import { toResultJson } from '../model/toResultJson';
import { openSandbox } from './openSandbox';
import type { MessageFromWorker, MessageToWorker, ScriptError } from './scriptWorker';

export interface ExposedScriptFunction {
  name: string;
  modifiesProject: boolean;
  /**
   * A rejection is treated as a failed result with the error's message.
   */
  launch(args: unknown): Promise<EditorFunctionResult>;
}

export interface ScriptFunctionCallRecord {
  functionName: string;
  args: unknown;
  success: boolean;
  output: Record<string, unknown>;
  /**
   * Present only when true, so that other records don't carry the key.
   */
  didModifyProject?: true;
}

export interface ScriptRun {
  functionCallRecords: ScriptFunctionCallRecord[];
  consoleLogs: string[];
  droppedLogLines: number;
  returnValue: unknown;
  /**
   * Lines count from 1, in the script's own text.
   */
  error: { message: string; lineNumber: number | null; lastCalledFunctionName: string | null } | null;
  newSceneNames: string[];
  newExternalLayoutNames: string[];
}

const maxLogLines = 100;

/**
 * `maxTimeBetweenCalls` is in milliseconds and covers only the script's own time, because the
 * timer is off while a function runs. It doesn't bound the whole run: each call starts a new
 * period.
 */
export async function runEditorScript(
  code: string,
  functions: readonly ExposedScriptFunction[],
  { maxCalls = 600, maxTimeBetweenCalls = 10_000 } = {},
): Promise<ScriptRun> {
  const run: ScriptRun = {
    functionCallRecords: [],
    consoleLogs: [],
    droppedLogLines: 0,
    returnValue: null,
    error: null,
    newSceneNames: [],
    newExternalLayoutNames: [],
  };
  const functionNames = functions.map(({ name }) => name);
  const { port, close } = await openSandbox();
  const send = (message: MessageToWorker) => port.postMessage(message);
  // The cast keeps TypeScript from narrowing the variable to null, as it is only assigned inside
  // callbacks.
  let runningCall = null as Promise<void> | null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  // Resolves with undefined when the script ends normally. Only the first `end` has an effect, so
  // a later stop can't replace the outcome.
  const error = await new Promise<ScriptError | undefined>((end) => {
    const stop = (message: string) => end({ name: 'Error', message, lineNumber: null });
    const startTimer = () => {
      const message = `The script ran for ${maxTimeBetweenCalls / 1000} s without calling a function — it was stopped. Look for an endless loop, or for a promise that never settles.`;
      timer = setTimeout(() => stop(message), maxTimeBetweenCalls);
    };
    // A script can tamper with the worker's code, so the limits are enforced here too.
    const receive = (message: MessageFromWorker) => {
      if (message.type === 'end') {
        // A script that returns nothing sends no `json`, and its value becomes null.
        run.returnValue = JSON.parse(message.json ?? 'null');
        run.droppedLogLines = Number(message.droppedLogLines);
        end(message.error);
      } else if (message.type === 'log') {
        if (run.consoleLogs.length < maxLogLines) run.consoleLogs.push(String(message.line));
      } else {
        const called = functions.find(({ name }) => name === message.name);
        // Throwing here ends the run, since the handler below turns an exception into a stop.
        if (!called || runningCall || run.functionCallRecords.length >= maxCalls)
          throw new Error('Invalid call.');
        const args: unknown = message.json && JSON.parse(message.json);
        clearTimeout(timer);
        // `runningCall` is cleared before the answer goes out, because the script may make its
        // next call as soon as it has it.
        runningCall = callFunction(run, called, args).then((answer) => {
          runningCall = null;
          send(answer);
          startTimer();
        });
      }
    };
    port.onmessage = ({ data }) => {
      try {
        receive(data);
      } catch (error) {
        stop(`The script was stopped: ${getErrorMessage(error)}`);
      }
    };
    send({ type: 'start', code, functionNames, maxCalls, maxLogLines });
    startTimer();
  });
  // Silenced first, so that the script can't launch anything more while its last call is awaited.
  port.onmessage = null;
  // A call that the script didn't await still changes the project, so it belongs in the records.
  await runningCall;
  // Must follow the wait, because a call that finishes starts the timer again.
  clearTimeout(timer);
  close();

  if (error)
    run.error = {
      message: explainError(error, functionNames),
      lineNumber: error.lineNumber && Math.min(error.lineNumber, code.split('\n').length),
      lastCalledFunctionName: run.functionCallRecords.at(-1)?.functionName ?? null,
    };
  return run;
}

async function callFunction(
  run: ScriptRun,
  called: ExposedScriptFunction,
  args: unknown,
): Promise<MessageToWorker> {
  const result: EditorFunctionResult = await called
    .launch(args)
    .catch((error) => failure(getErrorMessage(error)));
  const { success, meta, ...output } = result;
  run.newSceneNames.push(...(meta?.newSceneNames ?? []));
  run.newExternalLayoutNames.push(...(meta?.newExternalLayoutNames ?? []));
  // Recorded before the answer is returned, so the records are up to date when the script goes on,
  // and the last one names the last call if the script then fails.
  run.functionCallRecords.push({
    functionName: called.name,
    args,
    success,
    output,
    ...(didResultModifyProject(called, result) && { didModifyProject: true }),
  });
  if (success) return { type: 'result', json: toResultJson({ success, ...output }) };
  // The final period is dropped because the sentence below adds its own: `No way.` gives `failed:
  // No way. The script was stopped`.
  const reason: string = JSON.parse(
    toResultJson(output.message?.replace(/\.$/, '') || 'no error message given'),
  );
  return {
    type: 'failure',
    message: `Function "${called.name}" failed: ${reason}. The script was stopped (everything executed before is applied).`,
  };
}

/**
 * Browsers word this error in two ways, so the name is in either the first or the second group.
 * Other errors keep their message.
 */
function explainError({ name, message }: ScriptError, functionNames: readonly string[]): string {
  const match =
    name === 'ReferenceError' && /^(?:(\S+) is not defined|Can't find variable: (\S+))$/.exec(message);
  const undefinedName = match && (match[1] ?? match[2]);
  return undefinedName ? getUndefinedNameHint(undefinedName, functionNames) : message || 'Unknown error';
}

/**
 * A tool that scripts can't call gets different advice from a plain typo, but both get the list of
 * available functions.
 */
function getUndefinedNameHint(name: string, functionNames: readonly string[]): string {
  const problem = notCallableFromScriptsToolNames.has(name)
    ? `"${name}" is a tool, not a function available inside a script: call it directly as a tool call, outside of any script.`
    : `"${name}" is not defined — check for a typo, or for an object shorthand used without a variable of that name (write \`{ ${name}: someValue }\`).`;
  return `${problem} Functions available inside a script: ${functionNames.join(', ')}.`;
}
