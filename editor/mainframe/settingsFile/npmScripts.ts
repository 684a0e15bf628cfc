import { optionalRequire } from '@foundation/optionalRequire';
import type { Frame } from '../state/Frame';
import type { NpmScriptRunRequest, ScriptHookName, ToolbarButtonSetting } from '../state/ProjectSettings';
import { getNonEditionPreviewsCount } from '../state/previewReports';

function runNpmScript(projectPath: string, { script, keepTerminalOpen = false }: NpmScriptRunRequest): void {
  const channels = optionalRequire('channels');
  if (channels) channels.send('run-npm-script', { projectPath, npmScript: script, keepTerminalOpen });
  else console.warn('npm scripts are only supported in the desktop app');
}

/** Runs the scripts of these buttons if the user trusts the project's folder, and asks otherwise. */
export function triggerNpmScripts(
  { store, getServices }: Frame,
  buttons: readonly ToolbarButtonSetting[],
  hookName?: ScriptHookName,
): void {
  const file = store.getState().currentFileMetadata?.fileIdentifier;
  const projectPath = file && optionalRequire('path')?.dirname(file);
  if (!projectPath || buttons.length === 0) return;
  const requests = buttons.map(({ npmScript, keepTerminalOpen }) => ({
    script: npmScript,
    keepTerminalOpen,
  }));
  const { disableNpmScriptConfirmation, npmScriptTrustedFolders } = getServices().preferences.values;
  // Without the warning, each folder is still confirmed once: a downloaded project must not run code by being opened.
  if (disableNpmScriptConfirmation && npmScriptTrustedFolders.includes(projectPath))
    for (const request of requests) runNpmScript(projectPath, request);
  else store.update({ pendingNpmScripts: { projectPath, requests, hookName } });
}

export function confirmNpmScripts({ store, getServices }: Frame, dontShowAgain: boolean): void {
  const { pendingNpmScripts } = store.getState();
  if (!pendingNpmScripts) return;
  store.update({ pendingNpmScripts: null });
  const { projectPath, requests } = pendingNpmScripts;
  const { values, setMultipleValues } = getServices().preferences;
  if (dontShowAgain || values.disableNpmScriptConfirmation)
    setMultipleValues({
      disableNpmScriptConfirmation: true,
      npmScriptTrustedFolders: [...values.npmScriptTrustedFolders, projectPath],
    });
  for (const request of requests) runNpmScript(projectPath, request);
}

/** Runs the scripts that the project binds to the editor's lifecycle. Returns a function that stops. */
export function followScriptHooks(frame: Frame): () => void {
  const read = () => {
    const { projectSettings, previewReports } = frame.store.getState();
    return {
      buttons: projectSettings?.toolbarButtons,
      previewCount: getNonEditionPreviewsCount(previewReports),
    };
  };
  let last = read();

  return frame.store.subscribe(() => {
    const before = last;
    last = read();
    const { buttons, previewCount } = last;
    const fire = (hookName: ScriptHookName) =>
      triggerNpmScripts(frame, buttons?.filter(({ hook }) => hook === hookName) ?? [], hookName);

    if (buttons !== before.buttons) {
      // The user must not take a question about the previous project for one about this one.
      frame.store.update({ pendingNpmScripts: null });
      fire('onEditorReady');
    }
    if (previewCount > before.previewCount) fire('onPreviewStart');
    if (previewCount < before.previewCount) fire('onPreviewEnd');
  });
}
