/*
 * Runs a batch of tool calls in order and gathers their results, along with the scenes, external
 * layouts and project they created. Each call goes through launch, which checks it, picks the tool
 * and throws on a refusal; the dispatcher turns that into a failed result. The calls share one
 * request, so a project created by one of them is reported in the batch but isn't the project that
 * later calls get.
 */
import type { Project } from '@core/library';
import { editorFunctions, findAnyTool, findTool, projectlessEditorFunctions } from './editorFunctions';
import { whileWatchingEvents } from './events/brokenEvents';
import type { EditorFunctionEnvironment, EditorFunctionResult } from './model/EditorFunction';
import { didResultModifyProject, failure, getErrorMessage, refuse } from './model/results';

export interface EditorFunctionCall {
  call_id: string;
  name: string | null;
  /** JSON text. */
  arguments: string;
}

/**
 * Matched to its call by call_id. `didModifyProject` is either true or left out, never false.
 */
export type EditorFunctionCallResult =
  | { status: 'aborted'; call_id: string }
  | {
      status: 'finished';
      call_id: string;
      success: boolean;
      output: Record<string, unknown>;
      didModifyProject?: true;
    };

export interface EditorFunctionCallsResult {
  results: EditorFunctionCallResult[];
  createdSceneNames: string[];
  createdExternalLayoutNames: string[];
  createdProject: Project | null;
}

interface Request extends EditorFunctionEnvironment {
  project: Project | null;
}

/** Runs the calls one after another. A call that fails or throws gets a failed result, and the others still run. */
export async function dispatchEditorFunctionCalls({
  functionCalls,
  ...request
}: Request & { functionCalls: readonly EditorFunctionCall[] }): Promise<EditorFunctionCallsResult> {
  const batch: EditorFunctionCallsResult = {
    results: [],
    createdSceneNames: [],
    createdExternalLayoutNames: [],
    createdProject: null,
  };
  for (const call of functionCalls) {
    const { call_id, name } = call;
    // launch is async, so its refusals arrive here as rejections as well. Once the signal is
    // aborted, any error counts as an abort, whatever its message. `success` and `meta` are split
    // off and don't reach `output`.
    const { success, meta, ...output }: EditorFunctionResult = await launch(call, request).catch((error) =>
      request.signal?.aborted ? { success: false, aborted: true } : failure(getErrorMessage(error)),
    );
    // An aborted call still gets an entry, so the results match the calls one to one and in order.
    if (output.aborted) {
      batch.results.push({ status: 'aborted', call_id });
      continue;
    }
    const didModifyProject = didResultModifyProject(findAnyTool(name ?? ''), { success, meta });
    batch.results.push({
      status: 'finished',
      call_id,
      success,
      output,
      ...(didModifyProject && { didModifyProject }),
    });
    batch.createdSceneNames.push(...(meta?.newSceneNames ?? []));
    batch.createdExternalLayoutNames.push(...(meta?.newExternalLayoutNames ?? []));
    // The last project created wins, and a call that creates none keeps the earlier one.
    batch.createdProject = meta?.createdProject ?? batch.createdProject;
  }
  return batch;
}

async function launch(
  { name, arguments: json }: EditorFunctionCall,
  request: Request,
): Promise<EditorFunctionResult> {
  const { project } = request;
  // These tools run with or without an open project, except initialize_project, which is refused
  // when there is one.
  const projectlessTool = findTool(projectlessEditorFunctions, name ?? '');
  if (!project && !projectlessTool) refuse('No project opened.');
  if (project && name === 'initialize_project')
    refuse(
      'A project is already open — initialize_project cannot be called. If starting from a new project is the right approach, suggest the user close the current project and start a new AI request.',
    );
  const args = parseArguments(json);
  if (name === null) refuse('Missing or invalid function name.');
  // Catches the JSON text `null`, which parses without an error. Text that isn't JSON was refused
  // in parseArguments.
  if (args === null) refuse(`Invalid arguments for function: ${name}.`);
  if (projectlessTool) return projectlessTool.launchFunction({ ...request, args });
  const tool = findTool(editorFunctions, name);
  // A missing project can't get this far, since only projectless tools pass the first check
  // without one. Testing it again lets the compiler know that it isn't null below.
  if (!tool || !project) refuse(`Unknown function: ${name}.`);
  return whileWatchingEvents(project, `${name} ${json}`, () =>
    tool.launchFunction({ ...request, project, args }),
  );
}

function parseArguments(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch (error) {
    console.error('Error parsing arguments: ', error);
    return refuse('Invalid arguments (not a valid JSON string).');
  }
}
