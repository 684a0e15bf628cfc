import { once } from 'node:events';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { expect, onTestFinished, test } from 'vitest';
import type { DebuggerServerAddress } from '../channels';
import { registerDebuggerServer } from '../debuggerServer';
import { LiveMcpServer } from '../liveMcp/LiveMcpServer';
import { PreviewFolderServers } from '../previewFolder/PreviewFolderServers';
import { startBundledTemplatesServer } from '../starterTemplates/startBundledTemplatesServer';
import { createTestProcess } from '../testing/RecordingShell';
import { mostConnections } from './mostConnections';

const servers: Record<string, () => Promise<number>> = {
  async debugger() {
    const main = createTestProcess();
    const feature = registerDebuggerServer(main);
    onTestFinished(async () => feature.stop?.());
    const window = main.shell.windows.create();
    await main.shell.sendFromPage(window, 'debugger-start-server');
    return (window.sent.at(-1) as [string, { address: DebuggerServerAddress }])[1].address.port;
  },
  async agents() {
    const server = new LiveMcpServer(
      () => null,
      () => true,
      createTestProcess().log,
    );
    onTestFinished(() => server.stop());
    return server.start({ port: 45_000 + Math.floor(Math.random() * 10_000), token: 'x'.repeat(64) });
  },
  async previews() {
    const servers = new PreviewFolderServers(() => Promise.reject(new Error('Not needed.')));
    onTestFinished(() => servers.stopAllServers());
    return (await servers.serveFolder({ windowId: 1, root: tmpdir() })).port;
  },
  templates: async () => Number(new URL((await startBundledTemplatesServer(tmpdir(), () => {}))!).port),
};

test.each(Object.keys(servers))('the server for %s takes a limited number of connections', async (name) => {
  const port = await servers[name]!();
  const sockets = Array.from({ length: mostConnections + 20 }, () =>
    connect(port, '127.0.0.1').on('error', () => {}),
  );
  onTestFinished(() => {
    for (const socket of sockets) socket.destroy();
  });
  await Promise.all(sockets.map((socket) => socket.connecting && once(socket, 'connect')));
  await expect.poll(() => sockets.filter(({ closed }) => closed).length).toBe(20);
});
