import type { Project } from '@core/library';
import { findAnyTool } from '@editor/editor-functions/editorFunctions';
import { doesCallNeedApproval } from '@editor/editor-functions/model/defineTool';
import type { EditorCallbacks } from '@editor/editor-functions/model/EditorFunction';
import type { AiFunctionCall } from '@editor/services/generation';
import { i18n } from '@foundation/i18n';
import { parseJsonObject } from './aiRequest';

/** Not for a tool that nobody knows: its call fails. */
export function doesFunctionCallNeedApproval({ name, arguments: json }: AiFunctionCall): boolean {
  const tool = findAnyTool(name);
  return !!tool && doesCallNeedApproval(tool, parseJsonObject(json));
}

/** Labels lead nowhere. */
const noNavigation: EditorCallbacks = {
  onOpenLayout() {},
  onOpenExternalLayout() {},
  onOpenEventsFunctionsExtension() {},
  onOpenCustomObjectEditor() {},
  onCreateProject: async () => ({ exampleSlug: null, createdProject: null }),
};

/** What a call does, in short. */
export function getFunctionCallLabel(
  { name, arguments: json }: AiFunctionCall,
  project: Project | null,
): string {
  try {
    const rendering = findAnyTool(name)?.renderForEditor?.({
      project,
      args: JSON.parse(json),
      editorCallbacks: noNavigation,
      shouldShowDetails: false,
      editorFunctionCallResultOutput: null,
    });
    if (!rendering) return name;
    // Numbered marks are for links, and for what the chat shows in bold. A last sentence may be nothing but a link.
    const text = i18n._(rendering.text).replace(/(?<=[.。]) ?<(\d+)>[^<]*<\/\1>[.。]?$/, '');
    return text.replace(/<\/?\d+>/g, '') || name;
  } catch {
    return name;
  }
}
