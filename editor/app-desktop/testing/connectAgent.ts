/** Drives the built app as an outside agent does, through the official MCP client. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Project } from '@core/library';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import type { Transport } from '@modelcontextprotocol/sdk/shared/transport.js';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { getTestEnvironment } from './openDesktopEditor';
import { runPaletteCommand } from './visitEditors';

export type Agent = Awaited<ReturnType<typeof connectAgent>>;

export async function connectAgent(transport: Transport) {
  const client = new Client({ name: 'claude-code', version: '1' });
  const protocolErrors: Error[] = [];
  client.onerror = (error) => protocolErrors.push(error);
  await client.connect(transport);

  /** Returns the fields of the result's JSON, or its `text`. */
  async function tryCall(name: string, args: Record<string, unknown> = {}) {
    const { content, isError } = await client.callTool({ name, arguments: args }, undefined, {
      timeout: 150_000,
    });
    const [{ text }, ...images] = content as [{ text: string }, ...unknown[]];
    return { isError, images, ...(text.startsWith('{') ? JSON.parse(text) : { text }) };
  }
  async function call(name: string, args?: Record<string, unknown>) {
    const result = await tryCall(name, args);
    if (result.isError) throw new Error(`${name} failed: ${JSON.stringify(result)}`);
    return result;
  }
  return { client, protocolErrors, tryCall, call };
}

export const connectOverStdio = (folder: string, ...args: string[]): Promise<Agent> =>
  connectAgent(
    new StdioClientTransport({
      command: process.execPath,
      args: ['dist/app/main.js', '--mcp', ...args],
      env: getTestEnvironment(folder),
      stderr: 'ignore',
    }),
  );

/** Returns the path of the file. */
export function writeProjectFile(folder: string, project: Project): string {
  const file = join(folder, 'game', 'game.json');
  mkdirSync(join(folder, 'game'), { recursive: true });
  writeFileSync(file, JSON.stringify(project.save()));
  return file;
}

/** Lets an agent into the window as the user does, and connects one over HTTP until the end of the test. */
export async function connectToWindow(page: Page): Promise<Agent> {
  const agent = await letAgentIn(page);
  onTestFinished(() => agent.client.close());
  return agent;
}

export async function letAgentIn(page: Page): Promise<Agent> {
  await runPaletteCommand('Connect an AI agent')(page);
  // Disabled until the main process has answered: another page may have let them in.
  const toggle = page.getByLabel('Let AI agents connect').and(page.locator(':enabled'));
  if (!(await toggle.isChecked())) await toggle.click();
  const [, url, authorization] = /(http:\S+) --header "Authorization: (.*)"/.exec(
    await page.locator('pre').innerText(),
  )!;
  const requestInit = { headers: { Authorization: authorization! } };
  const agent = await connectAgent(new StreamableHTTPClientTransport(new URL(url!), { requestInit }));
  await page.getByText('Connected to this window: ').waitFor();
  await page.getByRole('button', { name: 'Close' }).last().click();
  return agent;
}
