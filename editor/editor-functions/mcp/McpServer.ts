import { toShortLine } from '@foundation/text/truncateText';
import type { EditorHost, OpenedProjectDescriptor } from '../EditorHost';
import type { JsonSchema } from '../model/EditorFunction';
import type { BatchOptions, OutsideCall, OutsideCallsResult } from '../runEditorFunctionCalls';

export interface McpListedTool {
  name: string;
  description: string;
  inputSchema: JsonSchema;
  annotations?: { readOnlyHint: boolean };
}

/** A tool of the server itself, offered besides the editor functions. */
export interface McpToolDefinition {
  definition: McpListedTool;
  isHiddenWhenReadOnly?: boolean;
  call(args: unknown): Promise<{ value: unknown; isError: boolean }>;
  opensProject?: boolean;
  /** Completes the advice that an agent gets while no project is open. */
  noOpenedProjectHint?: string;
}

/** What a transport gives to its message handler. */
export interface McpServerHandlers {
  transport: 'stdio' | 'http';
  isReadOnly: boolean;
  serverTools: readonly McpToolDefinition[];
  runEditorFunctionCalls(calls: OutsideCall[], options: BatchOptions): Promise<OutsideCallsResult>;
  saveProject: EditorHost['saveProject'];
  /** Only over HTTP, where the user can close the project or open another. */
  getOpenedProject?(): OpenedProjectDescriptor | null;
}

export interface McpSession {
  clientName: string | null;
  /** The project that the agent believes it is working on. */
  knownProject: OpenedProjectDescriptor | null;
  knownHints: Set<string>;
}

export function describeOpenedProject({ name, location, isCloudProject }: OpenedProjectDescriptor): string {
  const title = `"${toShortLine(name)}"`;
  if (isCloudProject) return `${title} (a cloud project)`;
  return location ? `${title} (${location})` : title;
}
