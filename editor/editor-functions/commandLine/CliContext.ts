import type { AppArguments } from '@app/channels';
import type { Project } from '@core/library';
import type { DesktopModules } from '@foundation/desktopBridge';
import type { EditorHost } from '../EditorHost';
import { refuse } from '../model/results';
import { toResultJson } from '../model/toResultJson';

/** What commands need of the main frame, besides what tools need. */
export interface CliHost extends EditorHost {
  /** The user's preference. */
  blocksExportOnDiagnosticErrors(): boolean;
  /** Exports the web game into its usual folder. Asks nothing. */
  exportHtml5(project: Project): Promise<{ outputDir: string }>;
  /** Asks nothing, and throws every failure. Returns the names of the extensions. */
  importExtensions(project: Project, filePaths: readonly string[]): Promise<string[]>;
  /** Runs a command of the command palette. Null when it has none of that name that can run now, without a question. */
  launchCommand(name: string): Promise<unknown> | null;
}

export interface CliContext {
  host: CliHost;
  desktop: Pick<DesktopModules, 'channels' | 'fs' | 'path'>;
  project: Project;
  commandArgs: string[];
  flags: Partial<AppArguments>;
  /** The command was handed to a window in which the user has the project open. */
  isRunInOpenedEditor: boolean;
  onMcpProjectReady(): void;
}

/** While a command waits, the user can open another project, which it must leave alone. */
export function checkIsStillOpen({ host, project }: CliContext): void {
  if (host.getProject() !== project) refuse('[CLI] The project was closed in the editor meanwhile.');
}

export const getCmdArgsList = (values: string | string[] = []): string[] =>
  [values]
    .flat()
    .map((value) => value.trim())
    .filter(Boolean);

/** An argument is inline JSON, "-" for standard input, or the path of a file. */
export async function readCmdArgValue(
  { desktop, isRunInOpenedEditor }: CliContext,
  value: string,
): Promise<string> {
  if (/^[[{]/.test(value)) return value;
  if (value !== '-') return desktop.fs.promises.readText(desktop.path.resolve(value));
  // The input of this process isn't the caller's, and may never end.
  if (isRunInOpenedEditor) throw new Error('[CLI] stdin is not available.');
  return desktop.channels.invoke('cli-read-stdin');
}

export async function writeResultFile(
  { desktop: { fs, path } }: CliContext,
  file: string,
  content: string | Uint8Array,
): Promise<void> {
  await fs.promises.makeFolder(path.dirname(file));
  await fs.promises.write(file, content);
}

/** The standard output holds nothing else then: the log goes to the other stream. */
export async function printJson({ flags, desktop }: CliContext, text: string): Promise<void> {
  if (flags.json) await desktop.channels.invoke('cli-write-stdout', `${text}\n`);
}

export async function writeCliResults(context: CliContext, result: object): Promise<void> {
  const { desktop, flags } = context;
  const text = toResultJson(result, 2);
  if (flags['results-path']) {
    const file = desktop.path.resolve(flags['results-path']);
    await writeResultFile(context, file, text);
    console.info(`[CLI] Results written to: ${file}`);
  }
  await printJson(context, text);
  if (!flags.json && !flags['results-path']) console.info(`[CLI] Results:\n${text}`);
}
