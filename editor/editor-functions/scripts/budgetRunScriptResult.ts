/*
 * Turns a finished script run into the result of a tool, shortening what could grow too long.
 * Arguments, outputs, console lines and the returned value have separate budgets, so that a flood
 * in one doesn't use up the room of another. Records are handled in call order, which means that
 * earlier calls keep their details and later ones lose them first.
 */
import type { EditorFunctionResult } from '../model/EditorFunction';
import { toResultJson } from '../model/toResultJson';
import type { ScriptFunctionCallRecord, ScriptRun } from './runEditorScript';

/** In characters. */
const limits = {
  allArguments: 30_000,
  arguments: 2000,
  allOutputs: 30_000,
  console: 8000,
  returnValue: 50_000,
};

/** An AI reads the result, so its size is bounded whatever the script did. */
export function budgetRunScriptResult(run: ScriptRun, omitsSuccessfulCalls = false): EditorFunctionResult {
  // The filter below touches only the listed records. `didModifyProject` is computed from the
  // unfiltered ones, so an omitted successful change still counts.
  const { functionCallRecords, error, newSceneNames, newExternalLayoutNames } = run;
  return {
    success: !error,
    functionCallRecords: budgetRecords(
      omitsSuccessfulCalls ? functionCallRecords.filter(isRemarkable) : functionCallRecords,
    ),
    consoleLogs: budgetConsole(run),
    returnValue: cutValue(run.returnValue, JSON.stringify(run.returnValue), limits.returnValue),
    error,
    meta: {
      didModifyProject: functionCallRecords.some((record) => record.didModifyProject),
      newSceneNames,
      newExternalLayoutNames,
    },
  };
}

const isRemarkable = ({ success, output }: ScriptFunctionCallRecord): boolean =>
  !success || 'warnings' in output;

/**
 * A value that fits keeps its type, while a cut one becomes a string of partial JSON. `json` must
 * be a string, which `JSON.stringify(undefined)` isn't.
 */
const cutValue = (value: unknown, json: string, limit: number): unknown =>
  json.length > limit ? `${json.slice(0, limit)}…[cut: ${json.length} characters in all]` : value;

function budgetRecords(records: readonly ScriptFunctionCallRecord[]): ScriptFunctionCallRecord[] {
  let total = 0;
  const budgetArguments = (args: unknown): unknown => {
    if (args === undefined) return args;
    const json = JSON.stringify(args);
    // Arguments of 5011 characters count as 2000 each, so 15 such calls fill the 30,000 and the
    // 16th shows only `[5011 characters]`.
    if (total >= limits.allArguments) return `[${json.length} characters]`;
    total += Math.min(json.length, limits.arguments);
    return cutValue(args, json, limits.arguments);
  };
  let outputsLength = 0;
  // The script has had the whole outputs.
  const budgetOutput = ({ functionName, success, output }: ScriptFunctionCallRecord) => {
    const kept = /^(inspect|describe|read)_/.test(functionName) ? { message: output.message } : output;
    outputsLength += toResultJson(kept).length;
    // Failures keep their output even beyond the budget. The sum never shrinks, so once it is
    // exceeded, later successful calls get `{}` as well.
    return success && outputsLength > limits.allOutputs ? {} : kept;
  };
  return records.map((record) => ({
    ...record,
    args: budgetArguments(record.args),
    output: budgetOutput(record),
  }));
}

function budgetConsole({ consoleLogs, droppedLogLines }: ScriptRun): string[] {
  const kept: string[] = [];
  let room = limits.console;
  for (const line of consoleLogs) {
    if (room > 0 || !line) kept.push(line.slice(0, room));
    // With 10 characters of room, a line of 25 is cut to 10 and leaves -15, which ends the loop.
    // Room of exactly 0 doesn't count as truncation.
    room -= line.length;
    if (room < 0) break;
  }
  if (droppedLogLines > 0) kept.push(`…[console output truncated, ${droppedLogLines} more line(s) dropped]`);
  else if (room < 0) kept.push('…[console output truncated]');
  return kept;
}
