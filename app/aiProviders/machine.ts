import { homedir } from 'node:os';
import clients from './clients.json';

/** The assistant tools of other makers that can answer, run on the user's own account. No other program is ever run. */
const programs = ['codex', 'claude', 'agy'] as const;
export type ToolName = (typeof programs)[number];

export const isTool = (name: unknown): name is ToolName => programs.includes(name as ToolName);

/** A build of a tool that was checked when this program was released. */
export interface AssistantClientEntry {
  version: string;
  url: string;
  /** The hash of the download, in lower-case hexadecimal. */
  sha512: string;
  /** The executable's path in the download, which is a gzip-compressed tar archive; absent if it is the executable. */
  member?: string;
}

/** By tool, then by platform and processor, as in "darwin-arm64". */
export type AssistantClients = Partial<Record<string, Record<string, AssistantClientEntry>>>;

/** Where tools are looked for and run. */
export interface Machine {
  platform: string;
  arch: string;
  home: string;
  environment: Readonly<Record<string, string | undefined>>;
  /** What can be installed. The publisher of releases fills `clients.json`. */
  clients: AssistantClients;
}

export const thisMachine: Machine = {
  platform: process.platform,
  arch: process.arch,
  home: homedir(),
  environment: process.env,
  clients,
};
