import type { ResourceCustomPropertyDefinition } from '@editor/resources/ResourceManagementProps';
import type { FileMetadata } from '@editor/storage/StorageProvider';

export const projectSettingsFileName = 'varnoth-settings.yaml';

export const scriptHookNames = ['onEditorReady', 'onPreviewStart', 'onPreviewEnd'] as const;
export type ScriptHookName = (typeof scriptHookNames)[number];

/** A toolbar button that runs a script of the project's `package.json`. */
export interface ToolbarButtonSetting {
  name: string;
  /** A short text, such as an emoji. */
  icon: string;
  npmScript: string;
  /** The script also runs by itself at that moment. */
  hook?: ScriptHookName;
  keepTerminalOpen?: true;
}

/** The settings file in the folder of a local project. Empty sections are absent. */
export interface ProjectSettings {
  preferences?: Record<string, number | string | boolean>;
  toolbarButtons?: ToolbarButtonSetting[];
  /** By command name. */
  shortcuts?: Record<string, string>;
  resourceCustomProperties?: ResourceCustomPropertyDefinition[];
}

export interface NpmScriptRunRequest {
  script: string;
  keepTerminalOpen?: boolean;
}

/** Scripts that are about to run. */
export interface NpmScriptsRun {
  fileMetadata: FileMetadata;
  requests: NpmScriptRunRequest[];
  /** Absent when the user clicked a button. */
  hookName?: ScriptHookName;
}
