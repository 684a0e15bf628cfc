/** Runs tools for callers outside of the editor: MCP clients and the command line. */
import type { Project } from '@core/library';
import { isRecord } from '@core/tables/isRecord';
import { dispatchEditorFunctionCalls } from './dispatchEditorFunctionCalls';
import type { EditorHost } from './EditorHost';
import { editorFunctions, findTool } from './editorFunctions';
import { doesCallModifyProject } from './model/defineTool';
import type { EditorCallbacks, EditorFunctionEnvironment } from './model/EditorFunction';
import { createEditorChangesBatcher, type EditorChangesBatcher } from './model/editorChanges';
import { refuse } from './model/results';
import {
  aiServiceHandledToolNames,
  mcpHiddenToolNames,
  notCallableFromScriptsToolNames,
  toolsVersion,
} from './model/toolNames';
import { makeEditorFunctionServices } from './services/makeEditorFunctionServices';

export interface OutsideCall {
  name: string;
  arguments: Record<string, unknown>;
}

/**
 * `results` holds the calls that were tried, in order, so a failed one is last; `notRunCalls`
 * holds the rest.
 */
export interface OutsideCallsResult {
  success: boolean;
  didModifyProject: boolean;
  results: (OutsideCall & { success: boolean; output: Record<string, unknown> | null })[];
  notRunCalls: OutsideCall[];
}

const isCliCallableEditorFunction = (name: string): boolean =>
  !!findTool(editorFunctions, name) && !aiServiceHandledToolNames.has(name);

/**
 * Hidden tools are only left out of the list: `runEditorFunctionCalls` still accepts them.
 */
export const isListedEditorFunction = (name: string): boolean =>
  isCliCallableEditorFunction(name) && !mcpHiddenToolNames.has(name);

export const listEditorFunctions = () =>
  Object.keys(editorFunctions)
    .filter(isListedEditorFunction)
    .sort()
    .map((name) => ({
      name,
      modifiesProject: editorFunctions[name]!.modifiesProject,
      callableFromScript: !notCallableFromScriptsToolNames.has(name),
    }));

/** A script is allowed: in read-only mode it only gets the functions that read. */
export function isForbiddenWhenReadOnly({ name, arguments: args }: OutsideCall): boolean {
  const tool = findTool(editorFunctions, name);
  // An unknown name isn't forbidden here; running it is what reports it as unknown.
  return !!tool && name !== 'run_script' && doesCallModifyProject(tool, args);
}

/** Takes one call or a list of them. */
export const parseEditorFunctionCalls = (value: unknown): OutsideCall[] =>
  [value].flat().map((call, index) => {
    // `flat` opens one level, so a single call and a list of calls arrive here alike. The index in
    // the messages starts at 0.
    if (!isRecord(call) || typeof call.name !== 'string')
      refuse(`Call #${index} must be an object like { "name": "inspect_variables", "arguments": {...} }.`);
    // Arguments may come as JSON text, as a record or not at all: the text `{"a":1}` and the
    // object `{ a: 1 }` give the same, and null or missing ones become `{}`. Text that isn't JSON
    // throws the error of `JSON.parse`.
    const args: unknown =
      typeof call.arguments === 'string' ? JSON.parse(call.arguments) : (call.arguments ?? {});
    if (!isRecord(args)) refuse(`The arguments of call #${index} must be an object.`);
    return { name: call.name, arguments: args };
  });

/** An outside caller must not take the user away from the tab they are working in. */
const cliEditorCallbacks: EditorCallbacks = {
  // These do nothing unless the host has its own opener: `makeEnvironment` spreads
  // `host.editorOpeners` over them.
  onOpenLayout() {},
  onOpenExternalLayout() {},
  onOpenEventsFunctionsExtension() {},
  onOpenCustomObjectEditor() {},
  onCreateProject: async () => refuse('A project is already opened by the CLI.'),
};

export type BatchOptions = Pick<EditorFunctionEnvironment, 'runScriptReadOnly' | 'signal'>;

/**
 * The order of the spreads matters, since later entries replace earlier ones of the same name: the
 * host's callbacks are the base, and the services and the batcher's two functions go over them.
 */
const makeEnvironment = (
  host: EditorHost,
  project: Project | null,
  { ensureExtensionsUpToDate, reloadExtensionMetadata }: EditorChangesBatcher,
  options: BatchOptions,
): EditorFunctionEnvironment => ({
  ...host.callbacks,
  ...makeEditorFunctionServices({
    project,
    storeNewResources: host.storeNewResources,
    storeAccess: {
      ...host.callbacks,
      extensions: host.getExtensions(),
      session: host.getSession(),
      ownAssets: host.getOwnAssets(),
      signal: options.signal,
    },
  }),
  ensureExtensionsUpToDate,
  reloadExtensionMetadata,
  editorCallbacks: { ...cliEditorCallbacks, ...host.editorOpeners },
  toolOptions: null,
  toolsVersion,
  ...options,
  relatedAiRequestId: null,
  getRelatedAiRequestLastMessages: () => ({ lastUserMessage: null, lastAssistantMessages: [] }),
});

/** Runs `work` as one batch of calls, on the project that is open now. */
export function runBatch<Result>(
  host: EditorHost,
  options: BatchOptions,
  work: (request: EditorFunctionEnvironment & { project: Project | null }) => Promise<Result>,
): Promise<Result> {
  const project = host.getProject();
  const batcher = createEditorChangesBatcher({
    project,
    eventsFunctionsExtensionsState: host.getExtensions(),
  });
  // `flush` runs whether `work` succeeds or fails, and `batch` settles only after it, so
  // `whileUsingProject` covers the flush as well.
  const batch = work({ ...makeEnvironment(host, project, batcher, options), project }).finally(batcher.flush);
  return project ? host.whileUsingProject(project, batch) : batch;
}

const projectClosedMessage =
  'The project was closed in the editor before the call had ended: its changes may be lost. Check with the user before you go on.';

/** Stops at the first call that fails. Rejects if the project is closed meanwhile: nobody could save the changes. */
export async function runEditorFunctionCalls(
  host: EditorHost,
  calls: readonly OutsideCall[],
  options: BatchOptions,
): Promise<OutsideCallsResult> {
  const project = host.getProject();
  const closing = new AbortController();
  const stopListening =
    project && host.onProjectClosed(project, () => closing.abort(new Error(projectClosedMessage)));
  // Either side can stop the batch. The combined signal keeps the reason of the one that aborted
  // first, so a closed project surfaces as `projectClosedMessage`.
  const signal = options.signal ? AbortSignal.any([options.signal, closing.signal]) : closing.signal;
  const batch = runBatch(host, { ...options, signal }, async (request) => {
    // The caller may have given up while the project was loading.
    signal.throwIfAborted();
    if (!request.project) refuse('No project is opened.');
    const results: OutsideCallsResult['results'] = [];
    let didModifyProject = false;
    for (const [index, call] of calls.entries()) {
      const { name } = call;
      if (isCliCallableEditorFunction(name)) {
        // One call per dispatch, so that the loop can stop before the next one starts. The
        // dispatcher takes arguments as JSON text, hence the conversion back.
        const functionCalls = [
          { name, arguments: JSON.stringify(call.arguments), call_id: `cli-call-${index}` },
        ];
        const [result] = (await dispatchEditorFunctionCalls({ ...request, functionCalls })).results;
        // Checked before the result is recorded: a call may have finished on a project that was
        // closed under it, and must not be reported as a success. The caller's own abort isn't
        // checked here, so what the call has done is still recorded.
        closing.signal.throwIfAborted();
        // Any other status counts as a failure with null output, which also ends the loop.
        const finished = result?.status === 'finished' ? result : null;
        results.push({ ...call, success: !!finished?.success, output: finished?.output ?? null });
        // Stays true once set. A finished call that failed can set it too, if it changed something
        // first.
        didModifyProject ||= !!finished?.didModifyProject;
      } else {
        const message = aiServiceHandledToolNames.has(name)
          ? `"${name}" is handled by the Kelvaro AI, it can't be called from the CLI.`
          : `Unknown function: "${name}". Use LIST_EDITOR_FUNCTIONS to list the functions.`;
        results.push({ ...call, success: false, output: { message } });
      }
      if (!results.at(-1)?.success) break;
    }
    const success = results.every((result) => result.success);
    // With four calls of which the second fails, `results` has two entries and `notRunCalls` the
    // last two calls. An empty list of calls gives success, since `every` is true for no results.
    return { success, didModifyProject, results, notRunCalls: calls.slice(results.length) };
  });
  // Stops listening after success and failure alike, and passes the outcome through.
  return batch.finally(() => stopListening?.());
}
