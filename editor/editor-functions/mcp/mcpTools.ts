/** The methods `tools/list` and `tools/call`. */

import { isRecord } from '@core/tables/isRecord';
import { findClosestName } from '@foundation/text/findClosestName';
import type { OpenedProjectDescriptor } from '../EditorHost';
import { editorFunctions } from '../editorFunctions';
import { withoutKnownHints } from '../instances/sizeHints';
import { refuse } from '../model/results';
import { notCallableFromScriptsToolNames } from '../model/toolNames';
import { toResultJson } from '../model/toResultJson';
import {
  isForbiddenWhenReadOnly,
  isListedEditorFunction,
  parseEditorFunctionCalls,
} from '../runEditorFunctionCalls';
import type { ScriptFunctionCallRecord } from '../scripts/runEditorScript';
import { guideReaders } from './guides';
import {
  describeOpenedProject,
  type McpListedTool,
  type McpServerHandlers,
  type McpSession,
} from './McpServer';

export interface McpToolResult {
  content: ({ type: 'text'; text: string } | { type: 'image'; data: string; mimeType: string })[];
  isError: boolean;
}

const saveProjectTool: McpListedTool = {
  name: 'save_project',
  description:
    'Save the Kelvaro project with the changes made so far. The changes made by the other tools are kept in memory until this is called.',
  inputSchema: {
    type: 'object',
    properties: {
      save_anyway: {
        type: 'boolean',
        description: 'Only after a refused save that says so: replaces what another program has changed.',
      },
    },
  },
};

/**
 * Guides come first, so a guide wins when `callMcpTool` looks a name up. A tool hidden in
 * read-only mode is missing from the list and can't be called either, because both paths start
 * here.
 */
const getServerTools = ({ serverTools, isReadOnly }: McpServerHandlers) =>
  [...guideReaders, ...serverTools].filter((tool) => !(isReadOnly && tool.isHiddenWhenReadOnly));

/**
 * Also the allowlist of `callMcpTool`: an editor function that is left out here is refused there
 * as unknown.
 */
export function listMcpTools(handlers: McpServerHandlers): McpListedTool[] {
  const { isReadOnly } = handlers;
  // In read-only mode the functions that modify the project go, but `run_script` stays even when
  // it is marked so, since `callMcpTool` runs it with `runScriptReadOnly`.
  const functions = Object.entries(editorFunctions).filter(
    ([name, tool]) =>
      isListedEditorFunction(name) && !(isReadOnly && tool.modifiesProject && name !== 'run_script'),
  );
  const extraTools = [
    ...(isReadOnly ? [] : [saveProjectTool]),
    ...getServerTools(handlers).map((tool) => tool.definition),
  ];
  // Built from the lists above, so the description of `run_script` names just the tools that this
  // client really gets.
  const notForScripts = [
    ...functions
      .map(([name]) => name)
      .filter((name) => name !== 'run_script' && notCallableFromScriptsToolNames.has(name)),
    ...extraTools.map(({ name }) => name),
  ];
  const remarks: Record<string, string> = {
    run_gameplay_test: ' Read `read_gameplay_test_harness_guide` before writing the `source` of a test.',
    run_script: ` The types are in \`read_script_api_definition\`. These are tools, not functions a script can call: ${notForScripts.map((name) => `\`${name}\``).join(', ')}.`,
  };
  return [
    ...functions.map(([name, { description, inputSchema, modifiesProject }]) => ({
      name,
      description: description + (remarks[name] ?? ''),
      inputSchema,
      annotations: { readOnlyHint: !modifiesProject },
    })),
    ...extraTools,
  ];
}

/** Throws when the call is refused. */
export async function callMcpTool(
  name: string,
  args: unknown,
  handlers: McpServerHandlers,
  session: McpSession,
  signal: AbortSignal,
): Promise<McpToolResult> {
  const { isReadOnly } = handlers;
  // Server tools are looked up before the check of the opened project, so they answer even when
  // none is open.
  const serverTool = getServerTools(handlers).find(({ definition }) => definition.name === name);
  if (serverTool) {
    const { value, isError } = await serverTool.call(args);
    // Forgetting the known project lets the next call adopt the new one. Otherwise
    // `checkOpenedProject` would refuse that call because the project has changed. A failed call
    // opened nothing, so it keeps the known one.
    if (serverTool.opensProject && !isError) session.knownProject = null;
    return toMcpToolResult(value, isError);
  }

  checkOpenedProject(handlers, session);
  if (name === 'save_project') {
    // `save_project` is handled before the check against the listed names, so its absence from the
    // read-only list doesn't stop a call. This line does.
    if (isReadOnly) refuse('The project is opened read-only.');
    const notes: string[] = [];
    // Resolves to null when the save worked, else to the text of the problem. Just the boolean
    // true counts as `save_anyway`, not the string "true". Notes are reported only with a
    // successful save.
    const problem = await handlers.saveProject({
      savesAnyway: isRecord(args) && args.save_anyway === true,
      onNote: (note) => notes.push(note),
    });
    const message = problem === null ? ['Project saved.', ...notes].join(' ') : `Save failed. ${problem}`;
    return toMcpToolResult({ success: problem === null, message }, problem !== null);
  }
  const names = listMcpTools(handlers).map((tool) => tool.name);
  if (!names.includes(name)) {
    const closest = findClosestName(name, names);
    refuse(`Unknown tool: ${name}.${closest ? ` Did you mean ${closest}?` : ''}`);
  }

  const calls = parseEditorFunctionCalls({ name, arguments: args });
  if (isReadOnly && calls.some(isForbiddenWhenReadOnly))
    refuse('The project is opened read-only. To run a test without saving it, pass `persist: false`.');
  const options = { runScriptReadOnly: isReadOnly, signal };
  const [result] = (await handlers.runEditorFunctionCalls(calls, options)).results;
  if (!result) refuse(`No result for the call to ${name}.`);
  // `success` comes first, so an output with its own `success` replaces it in the answer.
  // `isError` below still relies on `result.success`.
  const output: Record<string, unknown> = { success: result.success, ...result.output };
  // The callback returns false the first time that a session meets a hint and true from then on,
  // so the agent reads each hint once per session.
  const value = withoutKnownHints(output, (hint) => {
    const isKnown = session.knownHints.has(hint);
    session.knownHints.add(hint);
    return isKnown;
  });
  // The agent has just written these arguments.
  if (name === 'run_script' && value.functionCallRecords)
    value.functionCallRecords = (value.functionCallRecords as ScriptFunctionCallRecord[]).map((record) =>
      record.success ? { ...record, args: undefined } : record,
    );
  // A test that ran and failed is an outcome, not an error of the tool.
  return toMcpToolResult(value, !result.success && typeof value.status !== 'string');
}

/** Agents write files beside a saved project, so they must learn that it has moved. */
const isSameProject = (known: OpenedProjectDescriptor, opened: OpenedProjectDescriptor): boolean =>
  known.location ? known.location === opened.location : known.pointer === opened.pointer;

/**
 * Throws unless the call may go on with the opened project. Handlers without `getOpenedProject`,
 * such as those for stdio, skip the check.
 */
function checkOpenedProject(handlers: McpServerHandlers, session: McpSession): void {
  if (!handlers.getOpenedProject) return;
  const opened = handlers.getOpenedProject();
  if (!opened) {
    // The hints continue the sentence below: "…to work on, or if they want a new game, create it
    // with `create_project`." Without hints it ends with "then call again".
    const hints = getServerTools(handlers).flatMap((tool) => tool.noOpenedProjectHint ?? []);
    const advice = hints.length > 0 ? `or ${hints.join(', or ')}` : 'then call again';
    refuse(
      `No project is opened in the Kelvaro editor. Ask the user to open the project to work on, ${advice}.`,
    );
  }
  const known = session.knownProject;
  // Stored before the comparison, so a change of project is refused once. With A known and B
  // opened, the first call is refused and the next one runs on B. When no project is open, the
  // refusal above comes earlier and A stays known, so closing A and then opening B is still
  // noticed.
  session.knownProject = opened;
  if (known && !isSameProject(known, opened))
    refuse(
      `Nothing was done: the project opened in the Kelvaro editor is now ${describeOpenedProject(opened)}, not ${describeOpenedProject(known)} anymore. Check with the user that it is the project to work on, then call again.`,
    );
}

/** In characters. Clients drop answers that are much longer. */
const longestText = 100_000;
const howToAskForLess =
  'Ask for less with the arguments of the tool, or call it in a `run_script` script that returns only what you need.';

/** Leaves out the end of its longest list, so that what follows the list still arrives. */
function shortenLongestList(value: Record<string, unknown>, excess: number): Record<string, unknown> {
  // Only lists directly in `value` are candidates. An item counts with the length of its JSON plus
  // one for the comma, and a missing item is measured as null.
  const lists = Object.entries(value).flatMap(([key, list]) =>
    Array.isArray(list)
      ? [{ key, list, lengths: list.map((item) => toResultJson(item ?? null).length + 1) }]
      : [],
  );
  const sum = (lengths: number[]) => lengths.reduce((total, length) => total + length, 0);
  // Longest by characters, not by number of items. Without any list the value returns unchanged,
  // and `toLimitedText` cuts its text instead.
  const [longest] = lists.sort((a, b) => sum(b.lengths) - sum(a.lengths));
  if (!longest) return value;
  const { key, list, lengths } = longest;
  let count = list.length;
  // Drops items from the end until they cover the excess. With an excess of 700 and last items of
  // 200, 300 and 300 characters, `left` goes to 400, 100 and -100, so three items go. The list can
  // end up empty.
  for (let left = excess; left > 0 && count > 0; ) left -= lengths[--count]!;
  const truncated = `Only ${count} of ${list.length} \`${key}\` are in this answer. ${howToAskForLess}`;
  return { ...value, [key]: list.slice(0, count), truncated };
}

function toLimitedText(value: unknown): string {
  const toText = (each: unknown) => (typeof each === 'string' ? each : toResultJson(each));
  let text = toText(value);
  // The excess is 500 more than the overrun, which leaves space for the added `truncated` note: a
  // text of 100,300 characters gives 800.
  if (text.length > longestText && isRecord(value))
    text = toText(shortenLongestList(value, text.length + 500 - longestText));
  // Still needed for plain strings, and for values whose length is mostly outside their longest
  // list. The cut can fall in the middle of the JSON.
  return text.length > longestText
    ? `${text.slice(0, longestText)}… (cut: ${text.length} characters in all. ${howToAskForLess})`
    : text;
}

/** Screenshots become image items, which agents can look at. */
export function toMcpToolResult(value: unknown, isError: boolean): McpToolResult {
  const images: McpToolResult['content'] = [];
  const detachImage = (screenshot: unknown) => {
    // Anything without JPEG data stays in the list as it is.
    if (!isRecord(screenshot) || typeof screenshot.jpegBase64 !== 'string') return screenshot;
    images.push({ type: 'image', data: screenshot.jpegBase64, mimeType: 'image/jpeg' });
    return { ...screenshot, jpegBase64: undefined, image: 'attached below' };
  };
  // Image data leaves the value before the text is measured, so it doesn't use up the limit on the
  // text.
  const shown =
    isRecord(value) && Array.isArray(value.screenshots)
      ? { ...value, screenshots: value.screenshots.map(detachImage) }
      : value;
  return { content: [{ type: 'text', text: toLimitedText(shown) }, ...images], isError };
}
