/** For tests of tools. Importing it loads the core library, with all built-in extensions. */
import type { EventsFunctionsExtension, Project } from '@core/library';
import type { EventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import { reloadProjectEventsFunctionsExtensionMetadata } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { getExtensions } from '@editor/project/extensions';
import { vn as library } from '@runtime/testing/loadExtensions';
import { vi } from 'vitest';
import { dispatchEditorFunctionCalls } from '../dispatchEditorFunctionCalls';
import type { EditorFunctionEnvironment } from '../model/EditorFunction';
import { createEditorChangesBatcher } from '../model/editorChanges';
import { makeEditorFunctionServices } from '../services/makeEditorFunctionServices';

// Editor code reads `vn` as a global and doesn't import it, so this has to run before the
// functions below are called.
globalThis.vn = library;

/** A project with one empty scene, "Level". */
export function makeToolProject(): Project {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.insertNewLayout('Level', 0);
  return project;
}

export const levelScope = { type: 'scene', scene_name: 'Level' } as const;

const discardCode = async () => {};
/**
 * Declaring an extension asks for code to be written. Tests only need its metadata, so the code is
 * thrown away and only the names of the include files are made up, such as "Foo.js" for "Foo".
 */
const codeWriter: EventsFunctionCodeWriter = {
  getIncludeFileFor: (name) => `${name}.js`,
  writeFunctionCode: discardCode,
  writeBehaviorCode: discardCode,
  writeObjectCode: discardCode,
};

const declare = (project: Project, extension: EventsFunctionsExtension) =>
  reloadProjectEventsFunctionsExtensionMetadata(project, extension, codeWriter);
/**
 * Has the two functions the batcher calls to declare extensions again after an edit: for all of
 * the project, or for just one.
 */
export const extensionsState = {
  reloadProjectEventsFunctionsExtensions(project: Project) {
    for (const extension of getExtensions(project)) declare(project, extension);
  },
  reloadProjectEventsFunctionsExtensionMetadata: declare,
};

/**
 * No store access is passed, so the store services stay offline unless a test overrides them.
 * `storeNewResources` answers false, as for a project that isn't stored anywhere yet.
 */
export function makeToolEnvironment(project: Project | null) {
  const batcher = createEditorChangesBatcher({ project, eventsFunctionsExtensionsState: extensionsState });
  return {
    ...makeEditorFunctionServices({ project, storeNewResources: async () => false }),
    ...batcher,
    editorCallbacks: {
      onOpenLayout: vi.fn(),
      onOpenExternalLayout: vi.fn(),
      onOpenEventsFunctionsExtension: vi.fn(),
      onOpenCustomObjectEditor: vi.fn(),
      onCreateProject: vi.fn(),
    },
    // Resolves at once, so that no test waits for an answer of the user.
    requireTrust: async () => {},
    onWillInstallExtension() {},
    onExtensionInstalled() {},
    toolOptions: null,
    toolsVersion: 'v22',
    runScriptReadOnly: false,
    relatedAiRequestId: null,
    getRelatedAiRequestLastMessages: () => ({ lastUserMessage: null, lastAssistantMessages: [] }),
  } satisfies EditorFunctionEnvironment;
}

/** Calls a tool through the dispatcher, and returns what an agent would read, plus `didModifyProject`. */
export async function callTool(
  project: Project | null,
  name: string,
  args: unknown = {},
  overrides: Partial<EditorFunctionEnvironment> = {},
  // biome-ignore lint/suspicious/noExplicitAny: tests read the fields of every tool's output
): Promise<{ success: boolean; message: string; didModifyProject: boolean; [field: string]: any }> {
  const environment = makeToolEnvironment(project);
  // Arguments travel as JSON text, as in a real call, so fields that are undefined don't reach the
  // tool.
  const functionCalls = [{ call_id: 'test', name, arguments: JSON.stringify(args) }];
  // Overrides replace parts of the environment, but `project` and `functionCalls` come last and
  // stay those of this call.
  const { results } = await dispatchEditorFunctionCalls({
    ...environment,
    ...overrides,
    project,
    functionCalls,
  });
  // Lets the batched changes take effect before the test looks at the project.
  await environment.flush();
  const [result] = results;
  if (result?.status !== 'finished') throw new Error(`The call of ${name} was aborted.`);
  const { success, output, didModifyProject = false } = result;
  // The round trip through JSON leaves what an agent could read. `didModifyProject` comes last, so
  // a field of that name in the output can't hide it.
  return { success, ...JSON.parse(JSON.stringify(output)), didModifyProject };
}
