/*
 * Plays an MCP client by hand against a frame that has no project. The faked channels capture the
 * listener for incoming lines and record what is sent back. The start-up command ends without a
 * project, and each tool called afterwards must be answered with that reason rather than left
 * waiting.
 */
import type { AppArguments } from '@app/channels';
import { createCoreLibrary } from '@core/initialize';
import type { DesktopModules } from '@foundation/desktopBridge';
import { expect, it, vi } from 'vitest';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { type AgentServices, serveAgents } from './serveAgents';

vi.stubGlobal('vn', createCoreLibrary());

it('tells a connected agent that its project could not be opened, in answer to each tool', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { frame } = makeTestFrame([]);
  const { authenticatedUser } = frame.getServices();
  authenticatedUser.store.update({ loginState: 'done' });
  frame.store.update({ hasStartedUp: true, projectSettings: {} });
  const send = vi.fn();
  let receive = (_line: string) => {};
  const on = (_channel: string, listener: typeof receive) => {
    receive = listener;
  };
  const flags = { mcp: true, 'run-command': 'SERVE_MCP' } as AppArguments;
  const desktop = { channels: { send, on } } as unknown as DesktopModules;
  await serveAgents(frame, desktop, {} as AgentServices).runStartUpCommand(flags);
  for (const name of ['inspect_variables', 'save_project']) {
    // The tool's name doubles as the request's id, so the pattern can't match the answer to the
    // previous call.
    receive(JSON.stringify({ id: name, method: 'tools/call', params: { name, arguments: {} } }));
    await expect
      .poll(() => send.mock.lastCall)
      .toEqual(['mcp-send', expect.stringMatching(`${name}.*Give the path of an existing project file`)]);
  }
});
