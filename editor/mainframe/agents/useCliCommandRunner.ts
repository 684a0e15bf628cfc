/*
 * Brings commands and agent messages to the code that answers them, in the order of their arrival.
 * `withAgents` chains each use onto one shared import. The start-up command goes straight to it,
 * because it has its own wait and time limit, while messages from the channels first pass through
 * `afterStartUp`. A separate effect reports which project file the window has open.
 */
import type { AppArguments } from '@app/channels';
import { useImportExtension } from '@editor/extensions/install/useInstallExtension';
import { desktopModules } from '@foundation/desktopBridge';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStoreValue } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type RefObject, useEffect, useRef } from 'react';
import type { CommandPaletteHandle } from '../commands/CommandPalette';
import { whenStartedUp } from '../project/useStartUp';
import type { Frame } from '../state/Frame';
import { reportCommandEnd } from './commandLineServices';
import type { serveAgents } from './serveAgents';

type Agents = ReturnType<typeof serveAgents>;

/** Listens for commands and MCP messages, and loads what answers them when the first one arrives. */
export function useCliCommandRunner(frame: Frame, palette: RefObject<CommandPaletteHandle | null>): void {
  const importExtension = useImportExtension();
  const withAgents = useLazyValue(() => {
    // Looked up at each call, because the palette can mount after this closure is made.
    const launchCommand = (name: string) => palette.current?.launchCommand(name) ?? null;
    let loading: Promise<Agents> | undefined;
    // Callbacks of one promise run in order, and so do the messages.
    return (use: (agents: Agents) => unknown): void => {
      // Later uses share the first import, and with it one host and one set of HTTP sessions. Both
      // effects that lead here return early without `desktopModules`.
      loading ??= import('./serveAgents').then(({ serveAgents }) =>
        serveAgents(frame, desktopModules!, { importExtension, launchCommand }),
      );
      // A promise returned by `use` is followed too, so a command that fails later also ends up
      // here. Each use has its own branch of `loading`: one that fails doesn't stop the next, and
      // a long one doesn't hold it up.
      loading.then(use).catch((error) => {
        console.error('[CLI] Unexpected error:', error);
        reportCommandEnd(1);
      });
    };
  });

  const fileIdentifier = useStoreValue(
    frame.store,
    (state) => state.currentFileMetadata?.fileIdentifier ?? null,
  );
  useEffect(() => desktopModules?.channels.send('set-window-project-path', fileIdentifier), [fileIdentifier]);

  // React can run an effect again, as Strict Mode does in development, but the command must not
  // start twice.
  const hasStarted = useRef(false);
  useEffect(() => {
    if (!desktopModules || hasStarted.current || !EditorWindow.isRunningCommandFromCli()) return;
    hasStarted.current = true;
    withAgents((agents) => agents.runStartUpCommand(EditorWindow.getArguments() as unknown as AppArguments));
  }, [withAgents]);

  useEffect(() => {
    if (!desktopModules) return;
    const { channels } = desktopModules;
    // An agent that connects while the editor starts must find its extensions and its project.
    let startedUp: Promise<void> | undefined;
    const afterStartUp = (use: (agents: Agents) => unknown) => {
      // One promise for all messages, so that those which arrive during the start-up keep their
      // order.
      startedUp ??= whenStartedUp(frame);
      void startedUp.then(() => withAgents(use));
    };
    const subscriptions = [
      channels.on('run-cli-command', (command) =>
        afterStartUp((agents) => agents.runHandedOffCommand(command)),
      ),
      channels.on('mcp-live-message', ({ sessionId, line }) =>
        afterStartUp((agents) => agents.httpSessions.receive(sessionId, line)),
      ),
      channels.on('mcp-live-session-closed', ({ sessionId }) =>
        afterStartUp((agents) => agents.httpSessions.close(sessionId)),
      ),
    ];
    // The window of a command says so later, if it serves MCP.
    if (!EditorWindow.isRunningCommandFromCli()) channels.send('mcp-ready');
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, [frame, withAgents]);
}
