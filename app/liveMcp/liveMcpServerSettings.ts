/*
 * Keeps the server's settings in a JSON file in the user data folder. A read repairs what it
 * finds: unusable values give way to defaults, and a missing or short key is replaced by a new
 * one, which is saved at once.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { writeAtOnce } from '../files/moveAndRemove';

export interface LiveMcpServerSettings {
  enabled: boolean;
  port: number;
  /** The access key that the user copies into an agent's configuration. Never logged. */
  token: string;
}

const defaultPort = 52520;
const shortestToken = 32;

export interface LiveMcpServerSettingsStore {
  read(): LiveMcpServerSettings;
  /** Without a token, the next read generates one. */
  write(settings: Omit<LiveMcpServerSettings, 'token'> & { token?: string }): void;
}

export function makeLiveMcpServerSettingsStore(userDataFolder: string): LiveMcpServerSettingsStore {
  const path = join(userDataFolder, 'mcp-live-server.json');

  const readStored = (): Partial<Record<keyof LiveMcpServerSettings, unknown>> => {
    try {
      // A file that is missing or broken counts as empty, and so does one that contains just null.
      return JSON.parse(readFileSync(path, 'utf8')) ?? {};
    } catch {
      return {};
    }
  };
  const write: LiveMcpServerSettingsStore['write'] = (settings) => {
    mkdirSync(userDataFolder, { recursive: true });
    writeAtOnce(path, JSON.stringify(settings, null, 2));
  };

  return {
    write,
    read() {
      const { enabled, port, token } = readStored();
      const settings = {
        enabled: !!enabled,
        port: Number.isInteger(port) && Number(port) > 0 ? Number(port) : defaultPort,
      };
      if (typeof token === 'string' && token.length >= shortestToken) return { ...settings, token };
      const renewed = { ...settings, token: randomBytes(32).toString('hex') };
      // Saved before it is returned, so that the next read gives the same key.
      write(renewed);
      return renewed;
    },
  };
}
