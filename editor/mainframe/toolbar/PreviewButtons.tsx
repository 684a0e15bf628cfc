/*
 * Shows the buttons that launch or update a preview and open the share dialog, with a menu of
 * further ways to launch. What is enabled, and whether the main button starts or reloads, is
 * derived from the main frame's state at each render; nothing is kept here. Clicks go out through
 * the frame: launches to `launchPreviewWithOptions`, the scene that all previews start with to
 * `setPreviewOverride`, whose result comes back as the preview state that the menu is built from.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import { toggleCreatorPanel } from '@editor/commands/creatorPanel';
import { useActionItems } from '@editor/commands/useActionItems';
import { useIsGameplayTestRunning } from '@editor/preview/gameplayTests/runner';
import { previewPreferences } from '@editor/preview/preferences';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { styled } from '@mui/material/styles';
import { FlatButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { ResponsiveFlatButton } from '@ui/buttons/ResponsiveFlatButton';
import { TextButton } from '@ui/buttons/TextButton';
import { PlayIcon, ReloadIcon, ShareIcon } from '@ui/icons/icons';
import type { MenuBuilder, MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useWindowSize } from '@ui/window/useWindowSize';
import { memo } from 'react';
import { frameCommands } from '../commands/frameCommands';
import { launchPreviewWithOptions } from '../previews/launchPreview';
import { openShareDialog } from '../previews/prepareToRunGame';
import type { Frame } from '../state/Frame';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { type PreviewState, setPreviewOverride } from '../state/PreviewState';
import { getNonEditionPreviewsCount } from '../state/previewReports';

/** The preview is what matters most, so that only its button is filled. */
const Buttons = styled('div')({
  display: 'flex',
  alignItems: 'center',
  minWidth: 'min-content',
  gap: 8,
  '&& :is(#toolbar-preview-button, #toolbar-preview-split-menu-button):not(.Mui-disabled)': {
    color: 'var(--theme-primary-text-contrast-color)',
    backgroundColor: 'var(--theme-primary-color)',
    '&:hover': { backgroundColor: 'var(--theme-primary-dark)' },
  },
});

/** The preview and share buttons. */
export const PreviewButtons = memo(function PreviewButtons() {
  const { frame } = useMainFrame();
  const { isMobile, isMediumScreen } = useWindowSize();
  // Any opened version counts, whatever its status. It blocks sharing but not previews.
  const isOlderVersion = useMainFrameState(({ openedVersion }) => openedVersion !== null);
  // Selecting the project alone isn't enough: a scene can be added while this stays the same
  // object. That is why the revision is subscribed to as well, though its value isn't used.
  const project = useMainFrameState(({ currentProject }) => currentProject);
  // The number of scenes changes with the project.
  useMainFrameState(({ projectRevision }) => projectRevision);
  const previewState = useMainFrameState((state) => state.previewState);
  const previewLauncher = useMainFrameState((state) => state.previewLauncher);
  // The selector gives a boolean, not the count: going from one running preview to two leaves it
  // true, while going from none to one turns the main button from "Preview" into "Update".
  const hasPreviewsRunning = useMainFrameState(
    ({ previewReports }) => getNonEditionPreviewsCount(previewReports) > 0,
  );
  const isTestRunning = useIsGameplayTestRunning();
  const isWithoutAi = useAuthenticatedUser(isAiHidden);
  // One condition for the main button and the launching menu entries. A project without scenes has
  // nothing to start with, and a running gameplay test blocks launching until it ends.
  const canPreview = !isTestRunning && !!project && project.getLayoutsCount() > 0;
  // The promise is dropped on purpose, as click handlers don't wait for the launch. The type of
  // the options is taken from the launch function, so that both can't drift apart.
  const launch = (options?: Parameters<typeof launchPreviewWithOptions>[1]) =>
    void launchPreviewWithOptions(frame, options);

  const itemOf = useActionItems(frame);
  // Each command's entry is spread first and `enabled` is set after it, so that the conditions
  // here win over whatever the command's own entry says. A network preview also needs a launcher
  // that supports it, and no launcher counts as no support. The entry with the diagnostic report
  // is left out when the preference opens reports anyway, and is disabled while previews run.
  const buildMenu: MenuBuilder = () => [
    {
      ...itemOf(frameCommands.LAUNCH_NETWORK_PREVIEW),
      enabled: canPreview && !!previewLauncher?.canDoNetworkPreview(),
    },
    { ...itemOf(frameCommands.LAUNCH_DEBUG_PREVIEW), enabled: canPreview },
    ...(frame.getServices().preferences.get(previewPreferences.openDiagnosticReportAutomatically)
      ? []
      : [
          {
            ...itemOf(frameCommands.LAUNCH_PREVIEW_WITH_DIAGNOSTIC_REPORT),
            enabled: canPreview && !hasPreviewsRunning,
          },
        ]),
    {
      label: t('Launch preview in...'),
      submenu: [1, 2, 3, 4].map((numberOfWindows) => ({
        label:
          numberOfWindows === 1
            ? t('A new window')
            : t('{0} previews in {0} windows', { 0: numberOfWindows }),
        // The same number makes the label and the launch: the third entry reads "3 previews in 3
        // windows" and passes 3. No `hotReload` is passed, unlike with the main button.
        click: () => launch({ numberOfWindows }),
        enabled: canPreview,
      })),
    },
    { type: 'separator' },
    ...buildOverrideMenu(frame, previewState),
  ];

  // Kept apart from the visible label because on a phone the button shows just its icon;
  // `aria-label` then still names it.
  const previewLabel = hasPreviewsRunning ? t('Update') : t('Preview');
  return (
    // On a phone, they would cover the editor's tools: the toolbar scrolls.
    <Buttons style={isMobile ? { flexShrink: 0 } : { marginInline: 16 }}>
      {isDesktop && project && !isWithoutAi && (
        <TextButton
          id="project-game-chat"
          label={t('Connect your AI')}
          // In narrow windows, the text takes two lines.
          style={{ lineHeight: 1.2 }}
          onClick={() => toggleCreatorPanel()}
        />
      )}
      <FlatButtonWithSplitMenu
        id="toolbar-preview-button"
        splitMenuButtonId="toolbar-preview-split-menu-button"
        primary
        disabled={!canPreview}
        icon={hasPreviewsRunning ? <ReloadIcon fontSize="small" /> : <PlayIcon fontSize="small" />}
        label={!isMobile && previewLabel}
        aria-label={previewLabel}
        onClick={() => launch({ hotReload: hasPreviewsRunning })}
        buildMenuTemplate={buildMenu}
      />
      <ResponsiveFlatButton
        id="toolbar-publish-button"
        primary
        // What would be shared isn't the latest save.
        disabled={!project || isOlderVersion}
        leftIcon={<ShareIcon fontSize="small" />}
        // The tools of the editor need the room more.
        label={!isMediumScreen && t('Share')}
        aria-label={t('Share')}
        onClick={() => openShareDialog(frame, null)}
      />
    </Buttons>
  );
});

/** Lets all previews start with one scene, whatever is edited. */
function buildOverrideMenu(frame: Frame, state: PreviewState): MenuItemTemplate[] {
  // The overriden names are the choice that was stored, while the preview names are what would be
  // chosen now. The first entry shows the former, the last entry offers the latter.
  const { isPreviewOverriden, overridenPreviewLayoutName, overridenPreviewExternalLayoutName } = state;
  const { previewLayoutName, previewExternalLayoutName } = state;
  // An external layout takes precedence in the label, since it is the more specific choice. The
  // scene it belongs to is still stored beside it.
  const current: MenuItemTemplate = {
    type: 'checkbox',
    checked: isPreviewOverriden,
    label: overridenPreviewExternalLayoutName
      ? t('Start all previews from external layout {0}', { 0: overridenPreviewExternalLayoutName })
      : t('Start all previews from scene {0}', { 0: overridenPreviewLayoutName }),
    // Flips the flag and hands the names back unchanged, so that unticking the entry doesn't
    // forget the scene and ticking it again restores the same start.
    click: () =>
      setPreviewOverride(frame, {
        isPreviewOverriden: !isPreviewOverriden,
        overridenPreviewLayoutName,
        overridenPreviewExternalLayoutName,
      }),
  };
  // The checkbox needs a stored scene and is left out before one is chosen. The last entry is
  // disabled when it would store the same pair again: with "Level 1" stored and shown, and no
  // external layout on either side, nothing differs. This holds even while the checkbox is
  // unticked, because ticking it is then the way to turn the override on.
  return [
    ...(overridenPreviewLayoutName ? [current, { type: 'separator' } as const] : []),
    {
      label: previewExternalLayoutName
        ? t('Use this external layout inside this scene to start all previews')
        : t('Use this scene to start all previews'),
      // Without a scene that was shown, there is none to start with.
      enabled:
        previewLayoutName !== null &&
        (previewLayoutName !== overridenPreviewLayoutName ||
          previewExternalLayoutName !== overridenPreviewExternalLayoutName),
      // Stores scene and external layout together and turns the override on in one step. A null
      // external layout replaces an earlier one, so that a plain scene doesn't keep the layout of
      // the previous choice.
      click: () =>
        setPreviewOverride(frame, {
          isPreviewOverriden: true,
          overridenPreviewLayoutName: previewLayoutName,
          overridenPreviewExternalLayoutName: previewExternalLayoutName,
        }),
    },
  ];
}
