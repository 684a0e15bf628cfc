/*
 * Builds, from the address and the token of the server, the text that connects each MCP client to
 * it. An entry of kind `command` holds a line for a terminal, one of kind `configuration` a piece
 * of settings in the format of that client: JSON, whose keys differ between clients, or TOML for
 * Codex. Instructions are message descriptors rather than finished strings, while the names and
 * texts are plain.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface McpClientSetup {
  clientId: string;
  name: string;
  kind: 'command' | 'configuration';
  instruction: MessageDescriptor;
  text: string;
}

/** What to paste into each of the common MCP clients. */
export function getMcpClientSetups({ url, token }: { url: string; token: string }): McpClientSetup[] {
  // Each text below contains the token itself, so the texts must be built again after the token
  // has changed.
  const authorization = `Bearer ${token}`;
  // Shared by the JSON entries. VS Code and the last entry add `type: 'http'` to it, and VS Code
  // expects `servers` as the outer key, not `mcpServers`.
  const server = { url, headers: { Authorization: authorization } };
  const toJson = (configuration: object) => JSON.stringify(configuration, null, 2);
  return [
    {
      clientId: 'claude-code',
      name: 'Claude Code',
      kind: 'command',
      instruction: msg(
        'Run this command in a terminal, then start Claude Code (or run /mcp in a running session).',
      ),
      text: `claude mcp add --scope user --transport http varnoth ${url} --header "Authorization: ${authorization}"`,
    },
    {
      clientId: 'cursor',
      name: 'Cursor',
      kind: 'configuration',
      instruction: msg(
        'Add this server to {0} (or to the .cursor/mcp.json file of a project), then enable it in the MCP settings of Cursor.',
        { 0: '~/.cursor/mcp.json' },
      ),
      text: toJson({ mcpServers: { varnoth: server } }),
    },
    {
      clientId: 'vscode',
      name: 'VS Code',
      kind: 'configuration',
      instruction: msg(
        'Run the "MCP: Open User Configuration" command in VS Code, add this server to the file, then start it from the list of MCP servers.',
      ),
      text: toJson({ servers: { varnoth: { type: 'http', ...server } } }),
    },
    {
      clientId: 'gemini-cli',
      name: 'Gemini CLI',
      kind: 'command',
      instruction: msg('Run this command in a terminal, then start Gemini CLI.'),
      text: `gemini mcp add --scope user --transport http --header "Authorization: ${authorization}" varnoth ${url}`,
    },
    {
      clientId: 'codex',
      name: 'Codex',
      kind: 'configuration',
      instruction: msg('Add this server to {0}, then start Codex.', { 0: '~/.codex/config.toml' }),
      text: `[mcp_servers.varnoth]\nurl = "${url}"\nhttp_headers = { "Authorization" = "${authorization}" }`,
    },
    {
      clientId: 'other',
      name: 'Other',
      kind: 'configuration',
      instruction: msg(
        'Most AI agents supporting MCP servers can connect to an "HTTP" (or "streamable HTTP") server: add a server with this address and this authorization header in their settings.',
      ),
      text: toJson({ mcpServers: { varnoth: { type: 'http', ...server } } }),
    },
  ];
}
