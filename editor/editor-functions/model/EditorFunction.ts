/** Editor functions, or tools: named operations on the open project that an AI calls with a JSON object. */
import type { Project } from '@core/library';
import type { MessageDescriptor } from '@foundation/i18n';
import type { EditorFunctionServices } from './EditorFunctionServices';
import type { EditorChangesBatcher } from './editorChanges';

export interface EditorFunctionResultMeta {
  /** Overrides `modifiesProject` for this call. */
  didModifyProject?: boolean;
  newSceneNames?: string[];
  newExternalLayoutNames?: string[];
  createdProject?: Project;
}

/** Everything but `meta` is sent to the AI as JSON. */
export interface EditorFunctionResult {
  success: boolean;
  /** Written for the AI, in English. */
  message?: string;
  meta?: EditorFunctionResultMeta;
  /** The call was stopped, and has no result. */
  aborted?: boolean;
  [field: string]: unknown;
}

export interface EditorCallbacks {
  onOpenLayout(
    sceneName: string,
    options: { openEventsEditor: boolean; openSceneEditor: boolean; focusWhenOpened: 'scene' | 'events' },
  ): void;
  onOpenExternalLayout(externalLayoutName: string): void;
  onOpenEventsFunctionsExtension(
    extensionName: string,
    options: { functionName?: string; behaviorName?: string; objectName?: string },
  ): void;
  onOpenCustomObjectEditor(extensionName: string, objectName: string, variantName: string): void;
  onCreateProject(options: {
    name: string;
    exampleSlug: string | null;
    projectFileUrl: string | null;
  }): Promise<{ exampleSlug: string | null; createdProject: Project | null }>;
}

/** What the main frame must hear of, beyond edits. */
export interface FrameCallbacks {
  /** To be called before a tool shows the running game. Rejects if the user doesn't agree to run its code. */
  requireTrust(): Promise<void>;
  onWillInstallExtension(extensionNames: string[]): void;
  onExtensionInstalled(extensionNames: string[]): void;
}

/** What all calls of a batch share. */
export interface EditorFunctionEnvironment
  extends FrameCallbacks,
    EditorFunctionServices,
    Pick<EditorChangesBatcher, 'ensureExtensionsUpToDate' | 'reloadExtensionMetadata'> {
  editorCallbacks: EditorCallbacks;
  /** The options of the AI request that the call belongs to; null outside the chat. */
  toolOptions: { includeEventsJson?: boolean } | null;
  /** The version of the tool definitions that the caller speaks, such as "v22". */
  toolsVersion: string | null;
  /** `run_script` only offers the tools that read. */
  runScriptReadOnly: boolean;
  isCalledFromScript?: boolean;
  /**
   * Aborted when the user stops the AI. Nothing may change after that: what a tool waits for before an edit, it waits for
   * with `untilAborted`.
   */
  signal?: AbortSignal;
  relatedAiRequestId: string | null;
  getRelatedAiRequestLastMessages(): { lastUserMessage: string | null; lastAssistantMessages: string[] };
}

export interface EditorFunctionContext<Args = unknown, OpenProject = Project>
  extends EditorFunctionEnvironment {
  args: Args;
  project: OpenProject;
}

export interface EditorFunctionRenderOptions<Args = unknown> {
  project: Project | null;
  args: Args;
  editorCallbacks: EditorCallbacks;
  shouldShowDetails: boolean;
  editorFunctionCallResultOutput: Record<string, unknown> | null;
}

/** The line that the chat shows for a call. */
export interface EditorFunctionRendering {
  /** Parts marked `<0>…</0>` are bold, or links if `links` has their number. */
  text: MessageDescriptor;
  links?: Record<number, () => void>;
  details?: { label: MessageDescriptor; text: string }[];
  hasDetailsToShow?: boolean;
}

/** The subset of JSON Schema that describes arguments. */
export interface JsonSchema {
  type?: string | string[];
  description?: string;
  enum?: unknown[];
  const?: unknown;
  properties?: Record<string, JsonSchema>;
  required?: string[];
  additionalProperties?: boolean | JsonSchema;
  items?: JsonSchema;
  anyOf?: JsonSchema[];
}

/** Made with `defineTool`. Its functions take unchecked arguments, and throw if those don't match the schema. */
export interface EditorFunction<OpenProject = Project> {
  description: string;
  inputSchema: JsonSchema;
  /** The fields of a successful result besides `success` and `message`, as a TypeScript type. Shown to scripts. */
  returns?: string;
  modifiesProject: boolean;
  /** For a tool of which only some calls change the project. */
  getModifiesProject?(args: unknown): boolean;
  /** For a tool of which some calls need the user's approval in the chat although they don't change the project. */
  needsApproval?(args: unknown): boolean;
  renderForEditor?(options: EditorFunctionRenderOptions): EditorFunctionRendering;
  launchFunction(context: EditorFunctionContext<unknown, OpenProject>): Promise<EditorFunctionResult>;
}

export type ProjectlessEditorFunction = EditorFunction<Project | null>;
