import { optionalRequire } from '@foundation/optionalRequire';
import { getProjectTrust, trustProject } from '../project/trustedProjects';
import type { Frame } from '../state/Frame';
import type { NpmScriptsRun, ScriptHookName, ToolbarButtonSetting } from '../state/ProjectSettings';
import { framePreferences } from '../state/preferences';
import { getNonEditionPreviewsCount } from '../state/previewReports';

function runNpmScripts({ fileMetadata, requests }: NpmScriptsRun): void {
  const channels = optionalRequire('channels');
  if (!channels) {
    console.warn('npm scripts are only supported in the desktop app');
    return;
  }
  const projectPath = optionalRequire('path')!.dirname(fileMetadata.fileIdentifier);
  for (const { script, keepTerminalOpen = false } of requests)
    channels.send('run-npm-script', { projectPath, npmScript: script, keepTerminalOpen });
}

/** Runs the scripts of these buttons if the user trusts those of the project, and asks otherwise. */
export function triggerNpmScripts(
  { store, getServices }: Frame,
  buttons: readonly ToolbarButtonSetting[],
  hookName?: ScriptHookName,
): void {
  const fileMetadata = store.getState().currentFileMetadata;
  if (!fileMetadata || buttons.length === 0) return;
  const requests = buttons.map(({ npmScript, keepTerminalOpen }) => ({
    script: npmScript,
    keepTerminalOpen,
  }));
  const run: NpmScriptsRun = { fileMetadata, requests, hookName };
  const { preferences } = getServices();
  // Without the warning, each project is still confirmed once: a downloaded one must not run scripts by being opened.
  if (
    preferences.get(framePreferences.disableNpmScriptConfirmation) &&
    getProjectTrust(preferences, fileMetadata) === 'game and scripts'
  )
    runNpmScripts(run);
  else store.update({ pendingNpmScripts: run });
}

export function confirmNpmScripts({ store, getServices }: Frame, dontShowAgain: boolean): void {
  const { pendingNpmScripts } = store.getState();
  if (!pendingNpmScripts) return;
  const { preferences } = getServices();
  const isForGood = dontShowAgain || preferences.get(framePreferences.disableNpmScriptConfirmation);
  if (isForGood) preferences.set(framePreferences.disableNpmScriptConfirmation, true);
  trustProject(preferences, pendingNpmScripts.fileMetadata, isForGood ? 'game and scripts' : 'game');
  // Whoever waits for the answer looks at that.
  store.update({ pendingNpmScripts: null });
  runNpmScripts(pendingNpmScripts);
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
