/*
 * Connects the server to the app: pages report that they are ready, their answers go to the
 * server, and the settings channels turn it on or off or renew its key. Every change is stored
 * first and then applied by `applySettings`, which reads the store again, so the file decides what
 * runs.
 */
import type { ShellWindow } from '@shell/api';
import type { LiveMcpServerStatus } from '../channels';
import { onPageGone } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { LiveMcpServer } from './LiveMcpServer';
import { makeLiveMcpServerSettingsStore } from './liveMcpServerSettings';

/** The server for agents is off until the user turns it on. */
export function registerLiveMcpServer(
  { shell, channels, mainWindows, log }: MainProcess,
  getTargetWindow: () => ShellWindow | null,
): Feature {
  const store = makeLiveMcpServerSettingsStore(shell.app.getPath('userData'));
  const readyWindows = new WeakSet<ShellWindow>();
  channels.on('mcp-ready', ({ window }) => {
    readyWindows.add(window);
    const stop = onPageGone(window.webContents, () => {
      // Each page that reports itself ready gets a new listener, so this one ends with its page.
      // The window stops being ready before its requests are settled.
      stop();
      readyWindows.delete(window);
      server.onPageGone(window.id);
    });
  });
  const server = new LiveMcpServer(getTargetWindow, (window) => readyWindows.has(window), log);
  let lastError: string | null = null;

  const getStatus = (): LiveMcpServerStatus => {
    const { enabled, token } = store.read();
    const port = server.getPort();
    return {
      enabled,
      port,
      url: port === null ? null : `http://127.0.0.1:${port}/mcp`,
      token,
      error: lastError,
    };
  };
  const applySettings = async (): Promise<LiveMcpServerStatus> => {
    const { enabled, port, token } = store.read();
    lastError = null;
    try {
      if (enabled) await server.start({ port, token });
      else await server.stop();
    } catch (error) {
      // A failed start is shown in the status instead of rejecting, so the changes queued after it
      // still run.
      lastError = (error as Error).message;
      log.error('[MCP] Could not start the live editor server:', error);
    }
    return getStatus();
  };
  // Changes are serialized: a pending start must not outlive the stop that follows it.
  let applied = applySettings();
  const apply = (): Promise<LiveMcpServerStatus> => {
    applied = applied.then(applySettings);
    return applied;
  };

  channels.on('mcp-live-send', ({ window }, answer) => {
    // Answers from windows other than the main ones are ignored.
    if (mainWindows.has(window)) server.onWindowResponse(answer, window.id);
  });
  channels.handle('mcp-live-server-get-status', getStatus);
  channels.handle('mcp-live-server-set-enabled', (_event, enabled) => {
    store.write({ ...store.read(), enabled: !!enabled });
    return apply();
  });
  channels.handle('mcp-live-server-reset-token', () => {
    const { enabled, port } = store.read();
    // The key is left out, so the read in `applySettings` generates a new one. The restart that
    // follows ends the sessions begun with the old key.
    store.write({ enabled, port });
    return apply();
  });

  return { releaseWindow: (windowId) => server.onWindowClosed(windowId), stop: () => server.stop() };
}
