/** Connects the command line and MCP to the frame. Only loaded when one of them is used: it brings all the tools. */

import type { AppArguments, CliCommand } from '@app/channels';
import {
  type CliContext,
  type CliHost,
  getCmdArgsList,
} from '@editor/editor-functions/commandLine/CliContext';
import { runCliCommand } from '@editor/editor-functions/commandLine/runCliCommand';
import { makeHttpSessions, serveMcpOverStdio } from '@editor/editor-functions/mcp/transports';
import type { ImportOptions } from '@editor/extensions/install/importExtension';
import { previewPreferences } from '@editor/preview/preferences';
import type { DesktopModules } from '@foundation/desktopBridge';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { exportHtml5 } from '../commands/exportHtml5External';
import { notifyPreviewOrExportWillStart } from '../previews/prepareToRunGame';
import { whenStartedUp } from '../project/useStartUp';
import { ensureProjectSettingsApplied } from '../settingsFile/followProjectSettings';
import type { Frame } from '../state/Frame';
import { normalizeProjectFilePath, reportCommandEnd } from './commandLineServices';
import { makeEditorHost } from './makeEditorHost';

/** What only hooks can provide. */
export interface AgentServices {
  importExtension(options: ImportOptions): Promise<string[]>;
  /**
   * Null when there is no promise to wait for, as when the palette isn't mounted.
   */
  launchCommand(name: string): Promise<unknown> | null;
}

/**
 * In milliseconds, so two minutes.
 */
const projectLoadTimeout = 120_000;
const noProject =
  'No project could be opened. Give the path of an existing project file as the first argument. For a new game, create its project in the editor first.';

/**
 * One host stands behind the HTTP sessions, MCP over stdio and both kinds of command, so all of
 * them act on the same frame.
 */
export function serveAgents(frame: Frame, desktop: DesktopModules, services: AgentServices) {
  const { channels } = desktop;
  const editorHost = makeEditorHost(frame);
  const host: CliHost = {
    ...editorHost,
    // Read at each call, so a changed preference counts without a new connection.
    blocksExportOnDiagnosticErrors: () =>
      frame.getServices().preferences.get(previewPreferences.blockPreviewAndExportOnDiagnosticErrors),
    exportHtml5(project) {
      notifyPreviewOrExportWillStart(frame);
      return exportHtml5(frame, project);
    },
    // `skipUserPrompts` comes after the spread callbacks, so that none of them can override it.
    importExtensions: (project, filePaths) =>
      services.importExtension({ ...editorHost.callbacks, project, filePaths, skipUserPrompts: true }),
    launchCommand: services.launchCommand,
  };

  // Both kinds of command pass through here before they run. A null `loginState` means that the
  // user has not been read yet; any other value ends the wait.
  async function waitForUserAndSettings(): Promise<void> {
    // The user is stored, and only read once the page has started.
    await frame.getServices().authenticatedUser.store.waitFor(({ loginState }) => loginState !== null);
    await ensureProjectSettingsApplied(frame);
  }

  // Gives the exit status: 1 when no project is open, otherwise what the command returns. The
  // project is looked up here, after the callers' waits, which is why they can't pass one in the
  // context.
  async function run(
    name: string,
    context: Omit<CliContext, 'host' | 'desktop' | 'project'>,
  ): Promise<0 | 1> {
    const project = host.getProject();
    if (project) return runCliCommand(name, { ...context, host, desktop, project });
    console.error(`[CLI] ${noProject}`);
    return 1;
  }

  return {
    httpSessions: makeHttpSessions(channels, host),

    /** Runs the command that this window was opened for. */
    async runStartUpCommand(flags: AppArguments): Promise<void> {
      let onMcpProjectReady = () => {};
      let refuseMcpCalls = (_reason: Error) => {};
      const mcpProjectReady = new Promise<void>((resolve, reject) => {
        onMcpProjectReady = resolve;
        refuseMcpCalls = reject;
      });
      // By then, no tool may have been called.
      mcpProjectReady.catch(() => {});
      // Starts before any of the waits below, so that an agent can connect while the editor is
      // still loading. The promise holds its tools back, or gives the reason why they can't be
      // used.
      if (flags.mcp) serveMcpOverStdio(channels, host, flags['read-only'], mcpProjectReady);
      /** An agent that is connected sees no log: it gets the reason in place of answers, until it closes the input. */
      const end = (status: 0 | 1, problem: string): void => {
        if (flags.mcp) refuseMcpCalls(new Error(problem));
        else reportCommandEnd(status);
      };

      const timer = setTimeout(() => {
        console.error('[CLI] Project failed to load within timeout. Exiting.');
        end(1, 'The project did not load in time. Connect again to try once more.');
      }, projectLoadTimeout);
      await whenStartedUp(frame);
      // The limit is for the start-up alone: from here on, settings and command may take longer
      // than that.
      clearTimeout(timer);
      await waitForUserAndSettings();
      const commandArgs = getCmdArgsList(flags['cmd-args']);
      const status = await run(flags['run-command'] ?? '', {
        commandArgs,
        flags,
        isRunInOpenedEditor: false,
        onMcpProjectReady,
      });
      if (flags['keep-open']) EditorWindow.endCommand();
      // For an agent whose project became ready, the promise is already resolved and this refusal
      // has no effect. Otherwise the reason depends on what is open now: with a project, its
      // preparation failed; without one, the agent is told to give a path.
      end(
        status,
        host.getProject() ? 'The project could not be prepared. The log of this server says why.' : noProject,
      );
    },

    /** Runs a command that another instance has passed on, because this window has its project open. */
    async runHandedOffCommand({
      commandName,
      commandArgs,
      fileIdentifier,
      commandOptions,
    }: CliCommand): Promise<void> {
      await waitForUserAndSettings();
      const current = host.getOpenedProject()?.location ?? '';
      // The project may have been closed or replaced since the command was routed. Both paths are
      // normalized, so two spellings of one file still match. An empty location is refused before
      // the comparison, so it can't match an empty identifier.
      if (!current || normalizeProjectFilePath(current) !== normalizeProjectFilePath(fileIdentifier)) {
        console.error(
          `[CLI] Command "${commandName}" was routed to this window for "${fileIdentifier}", but it now has "${current}" open. Ignoring.`,
        );
        return reportCommandEnd(1);
      }
      const status = await run(commandName, {
        commandArgs: getCmdArgsList(commandArgs),
        flags: commandOptions,
        isRunInOpenedEditor: true,
        // Nobody waits for this here: only the start-up command serves MCP over stdio.
        onMcpProjectReady() {},
      });
      reportCommandEnd(status);
    },
  };
}
