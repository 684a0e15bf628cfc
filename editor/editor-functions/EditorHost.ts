import type { Project } from '@core/library';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { AssetShortHeader, ExampleShortHeader } from '@editor/services/asset';
import type { Session } from '@editor/services/makeServiceClient';
import type { EditorCallbacks, FrameCallbacks } from './model/EditorFunction';

export interface OpenedProjectDescriptor {
  /** What identifies a project that was never saved: its name can change. */
  pointer: number;
  name: string;
  location: string | null;
  isCloudProject: boolean;
}

/** The editor window, as MCP and the command line see it. The main frame provides it. */
export interface EditorHost {
  callbacks: FrameCallbacks;
  /** Only in a hidden window, where no user is disturbed. Tools open a scene to find surfaces in it. */
  editorOpeners?: Pick<EditorCallbacks, 'onOpenLayout' | 'onOpenExternalLayout' | 'onOpenCustomObjectEditor'>;
  getProject(): Project | null;
  getOpenedProject(): OpenedProjectDescriptor | null;
  /** Calls back when the project is no longer the open one. Returns the function that stops listening. */
  onProjectClosed(project: Project, callback: () => void): () => void;
  getExtensions(): EventsFunctionsExtensionsState;
  /** Who is signed in: assets that must be bought are only for their owners. */
  getSession(): Session | null;
  /** Those that the user has bought. */
  getOwnAssets(): readonly AssetShortHeader[];
  /** Keeps the project alive until the work has ended, even if the user closes it. */
  whileUsingProject<Result>(project: Project, work: Promise<Result>): Promise<Result>;
  /** Copies the files of new resources to where the project is stored. False if that happens with the next save. */
  storeNewResources(): Promise<boolean>;
  /**
   * Resolves to null, or to what kept the project from being saved. `savesAnyway` answers the questions that nobody else
   * can answer, such as whether to replace what another program has changed. `onNote` hears what else the agent should
   * know of a save.
   */
  saveProject(options?: { savesAnyway?: boolean; onNote?(note: string): void }): Promise<string | null>;
  /** Creates, saves and opens a project. Without a template, it has one empty scene. */
  createProject(name: string, template: ExampleShortHeader | null): Promise<boolean>;
}
