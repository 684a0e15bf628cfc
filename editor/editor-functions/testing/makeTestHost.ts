/*
 * Builds a plain object that stands in for the editor host in tests, with a project in memory and
 * stubs for the session, the assets and the resources. The accessors read the project from the
 * object itself on each call, so a test that assigns another project changes what later calls see.
 */
import type { Project } from '@core/library';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { vi } from 'vitest';
import type { EditorHost } from '../EditorHost';
import { extensionsState, makeToolEnvironment, makeToolProject } from './callTool';

/** An editor window without a screen. Assign `project` to open another one. */
export function makeTestHost(project: Project | null = makeToolProject()) {
  const host = {
    project,
    location: null as string | null,
    callbacks: makeToolEnvironment(null),
    getProject: (): Project | null => host.project,
    // Gives null when no project is open, because the null project short-circuits the object
    // literal.
    getOpenedProject: (): ReturnType<EditorHost['getOpenedProject']> =>
      host.project && {
        pointer: host.project.ptr,
        name: host.project.getName(),
        location: host.location,
        isCloudProject: false,
      },
    onProjectClosed: () => () => {},
    getExtensions: () =>
      extensionsState as Partial<EventsFunctionsExtensionsState> as EventsFunctionsExtensionsState,
    getSession: () => null,
    getOwnAssets: () => [],
    whileUsingProject: <Result>(_project: Project, work: Promise<Result>) => work,
    storeNewResources: async () => false,
    saveProject: vi.fn(async (): Promise<string | null> => null),
    async createProject(name: string): Promise<boolean> {
      // The new project replaces the open one, while the location stays as it was.
      host.project = makeToolProject();
      host.project.setName(name);
      return true;
    },
  };
  return host;
}
