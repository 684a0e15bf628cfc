/*
 * Edits a project's settings in tabs, keeping two kinds of edits side by side. The game's own
 * settings collect in `changes` and are laid over the values read from the project, while the
 * loading screen, watermark and extension properties are changed in the project under a cancelable
 * editor. Apply asks the caller first, tries the merged values out on the project to check them,
 * and commits them through the editor only if the check passes. Cancel goes through the same
 * editor, which gets the caller's `onClose`.
 */
import type { Project } from '@core/library';
import { getProjectPlatformApiUrl } from '@editor/platform/projectPlatform';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import { useSerializableObjectsCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { displayProjectErrorsBox, getProjectPropertiesErrors } from '@editor/project/gamePropertiesChecks';
import { usePreviewsState } from '@editor/workbench/usePreviews';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { i18n, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { PlayIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { type TabOption, Tabs } from '@ui/layout/Tabs';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useMemo, useRef, useState } from 'react';
import { ProjectIconsEditor } from './icons/ProjectIconsEditor';
import { ExtensionsPropertiesEditor } from './internal/ExtensionsPropertiesEditor';
import { GamePropertiesTab } from './internal/GamePropertiesTab';
import { LoadingScreenEditor } from './internal/LoadingScreenEditor';
import {
  type ProjectProperties,
  readProjectProperties,
  writeProjectProperties,
} from './internal/projectProperties';
import { TokenPanelsContext } from './TokenPanelsContext';

export type ProjectPropertiesTab = 'properties' | 'loading-screen' | 'icons' | 'blockchain' | 'economy';

/** Cancel doesn't ask before it drops changes to these. */
const discardedSilently = ['iconResourceNames', 'sceneResourcesPreloading', 'sceneResourcesUnloading'];

interface ProjectPropertiesDialogProps {
  project: Project;
  /**
   * Read for the first render only; a later change of this prop doesn't switch the tab.
   */
  initialTab: ProjectPropertiesTab;
  /** Called after a cancel. */
  onClose(): void;
  /** Resolves to whether the properties may be written. `newName` is only set when the name has changed. */
  onApply(options: { newName?: string }): Promise<boolean>;
  /**
   * Called once the properties are written, with the same options that `onApply` got. `apply`
   * doesn't call `onClose` itself, so a caller that wants the dialog gone has to see to it here.
   */
  onPropertiesApplied(options: { newName?: string }): void;
}

/**
 * What the user changes of the game's own settings is kept apart until Apply, and agents can change the others meanwhile.
 * The loading screen and the extensions' properties are edited in the project, so that previews show them, and restored
 * on Cancel.
 */
export function ProjectPropertiesDialog({
  project,
  initialTab,
  onClose,
  onApply,
  onPropertiesApplied,
}: ProjectPropertiesDialogProps) {
  const hasBranding = hasService('usage');
  const { hotReloadPreviewButtonProps } = usePreviewsState();
  const allTokenPanels = useContext(TokenPanelsContext);
  // Null when the project has no platform URL or when no panels are provided. Both the tab buttons
  // and the panels below depend on it.
  const tokenPanels = getProjectPlatformApiUrl(project) ? allTokenPanels : null;
  const { isMobile } = useWindowSize();
  const [tab, setTab] = useState(initialTab);
  // Holds only the keys that the user has touched, so that untouched ones keep following the
  // project.
  const [changes, setChanges] = useState<Partial<ProjectProperties>>({});
  const revision = useEditRevision(['properties']);
  // The project is changed in place and stays the same object, so it can't trigger a new read by
  // itself. The revision is listed as a dependency for that reason, though the callback doesn't
  // use it.
  const saved = useMemo(() => readProjectProperties(project), [project, revision]);
  // With a saved name "Pong" and `changes` of `{ name: 'Pong 2' }`, the tabs show "Pong 2". A
  // description that is changed elsewhere meanwhile still comes through from `saved`.
  const properties = { ...saved, ...changes };
  const editTarget: EditTarget = { kind: 'properties', place: { project } };
  // Objects that the tabs edit in place have to be listed here for Cancel to put them back. The
  // settings in `changes` need no entry, since they are committed only by `apply`.
  const editor = useSerializableObjectsCancelableEditor({
    serializableObjects: new Map(
      Object.entries({
        loadingScreen: project.getLoadingScreen(),
        watermark: project.getWatermark(),
        extensionProperties: project.getExtensionProperties(),
      }),
    ),
    targets: [editTarget],
    onCancel: onClose,
  });
  const isMounted = useIsMounted();
  // A ref, because callbacks from earlier renders must see the current value; a state variable
  // would stay false in their closures.
  const isApplied = useRef(false);

  function change(added: Partial<ProjectProperties>) {
    setChanges((current) => ({ ...current, ...added }));
    // One key outside the silent list is enough to notify: `{ iconResourceNames }` alone doesn't,
    // `{ name, iconResourceNames }` does.
    if (Object.keys(added).some((key) => !discardedSilently.includes(key))) editor.notifyOfChange();
  }

  /** An answer that comes after Apply still belongs into the project. After Cancel, nobody wants it. */
  function changeExtensionProperties(write: () => void) {
    // Tested before `isMounted`, since the dialog may be gone after Apply and the answer would
    // then be dropped. The project itself can be closed by that time too, hence `isAlive`.
    if (isApplied.current) {
      if (project.isAlive) edit(editTarget, write);
    } else if (isMounted.current) {
      write();
      editor.notifyOfChange();
    }
  }

  async function apply() {
    // The default only steps in for an untouched name. A name that was emptied is still a change
    // and is passed on as `newName: ''`.
    const { name = project.getName() } = changes;
    const options = name === project.getName() ? {} : { newName: name };
    // A refusal leaves the dialog open with `changes` intact. `isAlive` is checked after the wait,
    // because the project can be closed during it.
    if (!(await onApply(options)) || !project.isAlive) return;
    // Only a project can be checked, but invalid values must not stay in it.
    const former = readProjectProperties(project);
    // `former` is read after the wait, so edits made to the project in the meantime are kept under
    // the user's changes.
    const changed = { ...former, ...changes };
    // Writing, checking and restoring happen without an `await` in between, so no other code gets
    // a turn while the trial values are in the project.
    writeProjectProperties(project, changed);
    const errors = getProjectPropertiesErrors(i18n, project);
    writeProjectProperties(project, former);
    if (!displayProjectErrorsBox(i18n, errors)) return;
    editor.applyChanges(editTarget, () => writeProjectProperties(project, changed));
    // Set before the caller is told, as the caller may close the dialog in response and late
    // answers must then take the Apply path.
    isApplied.current = true;
    // `options` has to come from before the write: the project has the new name by now, and
    // comparing again would find no change.
    onPropertiesApplied(options);
  }

  const tabs: TabOption<ProjectPropertiesTab>[] = [
    { value: 'properties', label: t('Properties') },
    {
      value: 'loading-screen',
      label: hasBranding ? t('Branding and Loading screen') : t('Loading screen'),
    },
    { value: 'icons', label: t('Icons') },
  ];
  if (tokenPanels)
    tabs.push(
      { value: 'blockchain', label: t('Blockchain'), id: 'project-properties-blockchain-tab' },
      { value: 'economy', label: t('Economy'), id: 'project-properties-economy-tab' },
    );
  const previewLabel = hasBranding
    ? t('Run a preview (with loading & branding)')
    : t('Run a preview (with loading screen)');

  return (
    <Dialog
      open
      id="project-properties-dialog"
      title={t('Game properties')}
      fullHeight
      maxWidth="md"
      bodyKey={tab}
      // Wallets show their own elements outside of the dialog.
      disableEnforceFocus={tab === 'blockchain' || tab === 'economy'}
      onRequestClose={editor.onCancelChanges}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={editor.onCancelChanges} />,
        <DialogPrimaryButton key="apply" id="apply-button" primary label={t('Apply')} onClick={apply} />,
      ]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/interface/project-manager/properties" />,
        <FlatButton
          key="preview"
          leftIcon={<PlayIcon fontSize="small" />}
          label={isMobile ? t('Preview') : previewLabel}
          onClick={() => hotReloadPreviewButtonProps.launchProjectWithLoadingScreenPreview()}
        />,
      ]}
      fixedContent={<Tabs value={tab} onChange={setTab} options={tabs} />}
    >
      {tab === 'properties' && (
        <ColumnStack noMargin>
          <GamePropertiesTab properties={properties} onChange={change} />
          <ExtensionsPropertiesEditor project={project} onChange={editor.notifyOfMinorChange} />
        </ColumnStack>
      )}
      {tab === 'loading-screen' && (
        <LoadingScreenEditor project={project} onLoadingScreenUpdated={editor.notifyOfChange} />
      )}
      {tab === 'icons' && (
        <ProjectIconsEditor
          project={project}
          resourceNames={properties.iconResourceNames}
          onChange={(iconResourceNames) => change({ iconResourceNames })}
        />
      )}
      {tab === 'blockchain' && tokenPanels && (
        <tokenPanels.BlockchainSettingsPanel project={project} onChange={changeExtensionProperties} />
      )}
      {tab === 'economy' && tokenPanels && <tokenPanels.GameEconomyPanel project={project} />}
    </Dialog>
  );
}
