import { codeEditorThemes } from '@editor/code-editor/codeEditorThemes';
import { getShortcut } from '@editor/commands/Command';
import type { LiveMcpServer } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import type { Preferences } from '@foundation/preferences/PreferencesContext';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';
import { isBlockedServiceUrl } from '@foundation/services/privacyFilter';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { formatAcceleratorForDisplay } from '@ui/menus/formatAcceleratorForDisplay';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { builtInThemes } from '@ui/themes/builtInThemes';
import {
  AppWindow,
  Blocks,
  CircleHelp,
  Clapperboard,
  Code,
  Download,
  Folder,
  HeartHandshake,
  ListTree,
  type LucideIcon,
  Palette,
  PanelsTopLeft,
  Play,
  Settings,
  Sparkles,
  Wrench,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { communityUrls, TextWithLink } from '../about/communityLinks';
import { frameCommands } from '../commands/frameCommands';
import type { MainFrameProps } from '../MainFrameProps';
import { LanguageSelector } from './LanguageSelector';
import { SettingsToggle } from './SettingsRow';
import { makeSettingBuilders, type Setting } from './settings';

export interface PreferencesSection {
  name: string;
  label: string;
  icon: LucideIcon;
  settings: Setting[];
  header?: ReactNode;
  footer?: ReactNode;
}

/** What the sections depend on. */
export interface PreferencesEnvironment {
  preferences: Preferences;
  liveMcpServer: LiveMcpServer;
  isDesktop: boolean;
  is3DRenderingSupported: boolean;
  /** Its value when the dialog opened. */
  initialUse3DEditor: boolean;
  renderProjectsFolderPicker: MainFrameProps['renderProjectsFolderPicker'];
}

/** Rows whose condition doesn't hold are falsy. */
type SectionDraft = Omit<PreferencesSection, 'settings'> & {
  settings: (Setting | false | null | undefined)[];
};

const hasEntries = (record: object): boolean => Object.keys(record).length > 0;

const noteIfInBrowser = (isDesktop: boolean) =>
  isDesktop ? {} : { note: t('Only has an effect in the desktop app.') };

/** The sections that have something to show, with the current values. */
export function getPreferencesSections(environment: PreferencesEnvironment): PreferencesSection[] {
  return [
    ...getInterfaceSections(environment),
    ...getEditorSections(environment),
    ...getOtherSections(environment),
  ]
    .map((section) => ({ ...section, settings: section.settings.filter((setting) => !!setting) }))
    .filter(({ settings }) => settings.length > 0);
}

function getInterfaceSections({ preferences, isDesktop }: PreferencesEnvironment): SectionDraft[] {
  const { values } = preferences;
  const { toggle, select, reset } = makeSettingBuilders(preferences);
  const resetLayout = (id: string, label: string, name: string) =>
    reset(id, label, !!preferences.getDefaultEditorMosaicNode(name), () =>
      preferences.setDefaultEditorMosaicNode(name, null),
    );
  return [
    {
      name: 'general',
      label: t('General'),
      icon: Settings,
      settings: [
        hasService('user') && { id: 'language', label: t('Editor language'), control: <LanguageSelector /> },
        toggle(
          'show-create-section-by-default',
          t('Show the "Create" section by default when opening the editor'),
          'showCreateSectionByDefault',
          { note: t('No effect in this version: the home page has no other section.') },
        ),
        toggle(
          'auto-open-most-recent-project',
          t('Automatically re-open the project edited during last session'),
          'autoOpenMostRecentProject',
          noteIfInBrowser(isDesktop),
        ),
      ],
    },
    {
      name: 'updates',
      label: t('Updates'),
      icon: Download,
      settings: [
        hasService('release') &&
          toggle(
            'auto-download-updates',
            t('Auto download and install updates (recommended)'),
            'autoDownloadUpdates',
          ),
        hasService('release') &&
          toggle(
            'auto-display-changelog',
            t("Display What's New when a new version is launched (recommended)"),
            'autoDisplayChangelog',
          ),
      ],
    },
    {
      name: 'help',
      label: t('Help and tutorials'),
      icon: CircleHelp,
      settings: [
        reset(
          'hidden-alert-messages',
          t('Hidden embedded explanations'),
          hasEntries(values.hiddenAlertMessages),
          preferences.showAllAlertMessages,
        ),
        reset(
          'hidden-tutorial-hints',
          t('Hidden embedded tutorials'),
          hasEntries(values.hiddenTutorialHints),
          preferences.showAllTutorialHints,
        ),
        reset(
          'hidden-announcements',
          t('Hidden announcements'),
          hasEntries(values.hiddenAnnouncements),
          preferences.showAllAnnouncements,
        ),
      ],
    },
    {
      name: 'appearance',
      label: t('Appearance'),
      icon: Palette,
      settings: [
        select(
          'ui-theme',
          t('UI Theme'),
          'themeName',
          [...builtInThemes.keys()].map((name) => [name, name]),
        ),
        select(
          'code-editor-theme',
          t('Code editor Theme'),
          'codeEditorThemeName',
          codeEditorThemes.map(({ themeName, name }) => [themeName, name]),
        ),
      ],
      footer: !isBlockedServiceUrl(communityUrls.themesGuide) && (
        <TextWithLink
          id="You can contribute and <0>create your own themes</0>."
          href={communityUrls.themesGuide}
        />
      ),
    },
    {
      name: 'layouts',
      label: t('Layouts'),
      icon: PanelsTopLeft,
      header: (
        <Text color="secondary" noMargin>
          {t('Reset the position and the size of the panels of an editor to their default values.')}
        </Text>
      ),
      settings: [
        resetLayout('scene-editor-layout', t('Scene Editor layout'), 'scene-editor'),
        resetLayout('debugger-layout', t('Debugger layout'), 'debugger'),
        resetLayout('resources-editor-layout', t('Resource Editor layout'), 'resources-editor'),
        resetLayout(
          'extension-editor-layout',
          t('Extension Editor layout'),
          'events-functions-extension-editor',
        ),
      ],
    },
    {
      name: 'dialogs',
      label: t('Dialogs'),
      icon: AppWindow,
      settings: [
        select('backdrop-click-behavior', t('Dialog backdrop click behavior'), 'backdropClickBehavior', [
          ['cancel', t('Cancel changes')],
          ['apply', t('Apply changes')],
          ['nothing', t('Do nothing')],
        ]),
        isDesktop &&
          select(
            'resources-importation-behavior',
            t('Importing resources outside from the project folder'),
            'resourcesImporationBehavior',
            [
              ['import', t('Copy them into the project folder')],
              ['relative', t('Keep their original location')],
              ['ask', t('Ask every time')],
            ],
          ),
      ],
    },
  ];
}

function getEditorSections(environment: PreferencesEnvironment): SectionDraft[] {
  const { preferences, isDesktop, is3DRenderingSupported, initialUse3DEditor } = environment;
  const { values } = preferences;
  const { toggle, select } = makeSettingBuilders(preferences);
  const { productName } = ProductConfig;
  const closeShortcut = formatAcceleratorForDisplay(
    getNativeMenuAccelerator(getShortcut(frameCommands.CLOSE_PROJECT, values.userShortcutMap)),
  );
  return [
    {
      name: 'events-sheet',
      label: t('Events Sheet'),
      icon: ListTree,
      settings: [
        toggle(
          'events-sheet-object-thumbnails',
          t('Display object thumbnails in Events Sheets'),
          'eventsSheetShowObjectThumbnails',
        ),
        toggle(
          'events-sheet-assignment-operators',
          t('Display assignment operators in Events Sheets'),
          'eventsSheetUseAssignmentOperators',
        ),
        select(
          'events-sheet-indent-scale',
          t('Indent Scale in Events Sheet'),
          'eventsSheetIndentScale',
          [1, 2, 3, 4, 5, 6, 7, 8].map((scale) => [
            scale,
            scale === 1 ? t('100% (Default)') : `${scale * 100}%`,
          ]),
        ),
        select(
          'events-sheet-escape-key-behavior',
          t('Escape key behavior when editing an parameter inline'),
          'eventsSheetCancelInlineParameter',
          [
            ['cancel', t('Cancel changes')],
            ['apply', t('Apply changes')],
          ],
        ),
        select(
          'deprecated-instruction-warning',
          t('Deprecated actions and conditions warning'),
          'showDeprecatedInstructionWarning',
          [
            ['no', t('No warning')],
            ['icon', t('Icon only')],
            ['icon-and-deprecated-warning-text', t('Icon and [DEPRECATED] text')],
          ],
        ),
        toggle(
          'show-js-type-error',
          t('Show type errors in JavaScript events (needs a restart)'),
          'showJsTypeError',
        ),
      ],
    },
    {
      name: 'previews',
      label: t('Previews & Saves'),
      icon: Play,
      settings: [
        toggle('autosave-on-preview', t('Auto-save project on preview'), 'autosaveOnPreview'),
        hasService('play') &&
          toggle(
            'fetch-player-token-for-preview',
            t('Automatically log in as a player in preview'),
            'fetchPlayerTokenForPreviewAutomatically',
          ),
        toggle(
          'open-diagnostic-report-automatically',
          t('Automatically open the diagnostic report at preview'),
          'openDiagnosticReportAutomatically',
        ),
        toggle(
          'block-preview-on-diagnostic-errors',
          t('Block preview and export when diagnostic errors are found'),
          'blockPreviewAndExportOnDiagnosticErrors',
        ),
        hasService('analytics') && {
          id: 'preview-crash-reports',
          label: t('Send crash reports during previews to {productName}', { productName }),
          control: (
            <SettingsToggle
              checked={values.previewCrashReportUploadLevel !== 'none'}
              onCheck={(isOn) =>
                preferences.setPreviewCrashReportUploadLevel(isOn ? 'exclude-javascript-code-events' : 'none')
              }
            />
          ),
        },
        hasService('game') &&
          toggle(
            'take-screenshot-on-preview',
            t('Take a screenshot during previews, for the game dashboard and the games website'),
            'takeScreenshotOnPreview',
          ),
        isDesktop &&
          toggle(
            'hide-menu-bar-in-preview',
            t('Hide the menu bar in the preview window'),
            'isMenuBarHiddenInPreview',
            { note: t('No effect in this version: preview windows have no menu bar.') },
          ),
        isDesktop &&
          toggle(
            'always-on-top-in-preview',
            t('Always display the preview window on top of the editor'),
            'isAlwaysOnTopInPreview',
            { note: t("No effect in this version: it can't keep a window on top.") },
          ),
        isDesktop &&
          toggle(
            'use-shortcut-to-close-preview-window',
            t('Enable "Close project" shortcut ({closeShortcut}) to close preview window', { closeShortcut }),
            'useShortcutToClosePreviewWindow',
          ),
        {
          id: 'display-save-reminder',
          label: t('Display save reminder after significant changes in project'),
          control: (
            <SettingsToggle
              checked={values.displaySaveReminder.activated}
              onCheck={(activated) => preferences.setDisplaySaveReminder({ activated })}
            />
          ),
        },
      ],
    },
    {
      name: 'scene-editor',
      label: t('Scene editor'),
      icon: Clapperboard,
      settings: [
        toggle(
          'show-basic-profiling-counters',
          t('Display profiling information in scene editor'),
          'showBasicProfilingCounters',
        ),
        toggle('use-3d-editor', t('Show objects in 3D in the scene editor'), 'use3DEditor', {
          disabled: !is3DRenderingSupported,
        }),
      ],
      footer: is3DRenderingSupported ? (
        values.use3DEditor !== initialUse3DEditor && (
          <NoticeMessage kind="info">
            {t('For the 3D change to take effect, close and reopen all currently opened scenes.')}
          </NoticeMessage>
        )
      ) : (
        <NoticeMessage kind="warning">
          {t('3D rendering is not available because this device does not support WebGL2.')}
        </NoticeMessage>
      ),
    },
  ];
}

function getLiveMcpServerSettings({
  isSupported,
  status,
  setEnabled,
  openSetupDialog,
}: LiveMcpServer): Setting[] {
  if (!isSupported || !status) return [];
  return [
    {
      id: 'live-mcp-server',
      label: t(
        'Let AI agents (Claude Code, Cursor...) connect to the editor and edit the opened project (experimental)',
      ),
      control: <SettingsToggle checked={status.enabled} onCheck={setEnabled} />,
    },
    {
      id: 'live-mcp-server-setup',
      label: status.error
        ? t('The server could not start: {error}', { error: status.error })
        : t('Connect an AI agent to the editor'),
      control: <FlatButton label={t('Set up')} onClick={openSetupDialog} />,
    },
  ];
}

function getOtherSections(environment: PreferencesEnvironment): SectionDraft[] {
  const { preferences, liveMcpServer, isDesktop, renderProjectsFolderPicker } = environment;
  const { values } = preferences;
  const { toggle, reset } = makeSettingBuilders(preferences);
  return [
    {
      name: 'ask-ai',
      label: t('Ask AI'),
      icon: Sparkles,
      settings: hasService('generation')
        ? [
            toggle(
              'show-ask-ai-button-in-title-bar',
              t('Show "Ask AI" button in the title bar'),
              'showAiAskButtonInTitleBar',
            ),
            reset(
              'hidden-ask-ai-forms',
              t('Hidden Ask AI text inputs'),
              hasEntries(values.hiddenAskAiStandAloneForms),
              preferences.showAllAskAiStandAloneForms,
            ),
            ...getLiveMcpServerSettings(liveMcpServer),
          ]
        : [],
    },
    {
      name: 'extensions',
      label: t('Extensions'),
      icon: Blocks,
      settings: [
        toggle(
          'show-experimental-extensions',
          t('Show experimental extensions in the list of extensions'),
          'showExperimentalExtensions',
          { note: t('No effect in this version: it has no extension store.') },
        ),
      ],
    },
    {
      name: 'folders',
      label: t('Folders'),
      icon: Folder,
      settings: [
        renderProjectsFolderPicker && {
          id: 'new-projects-default-folder',
          label: t('Default folder for new projects'),
          isWide: true,
          control: renderProjectsFolderPicker({
            value: values.newProjectsDefaultFolder,
            onChange: preferences.setNewProjectsDefaultFolder,
          }),
        },
      ],
    },
    {
      name: 'contributor',
      label: t('Contributor options'),
      icon: HeartHandshake,
      settings: [
        toggle(
          'show-in-app-tutorial-developer-mode',
          t('Show button to load guided lesson from file and test it'),
          'showInAppTutorialDeveloperMode',
          { note: t('No effect in this version: it has no guided lessons.') },
        ),
      ],
    },
    {
      name: 'other',
      label: t('Advanced'),
      icon: Wrench,
      settings: [
        toggle(
          'use-background-serializer-for-saving',
          t('Use experimental background serializer for saving projects'),
          'useBackgroundSerializerForSaving',
          noteIfInBrowser(isDesktop),
        ),
        isDesktop &&
          toggle(
            'watch-project-folder-files',
            t(
              'Watch the project folder for file changes in order to refresh the resources used in the editor (images, 3D models, fonts, etc.)',
            ),
            'watchProjectFolderFilesForLocalProjects',
          ),
        isDesktop &&
          values.disableNpmScriptConfirmation && {
            id: 'npm-script-confirmation',
            label: t('npm script security warning'),
            control: (
              <FlatButton
                label={t('Re-enable')}
                onClick={() =>
                  preferences.setMultipleValues({
                    disableNpmScriptConfirmation: false,
                    trustedProjects: Object.fromEntries(
                      Object.keys(values.trustedProjects).map((file) => [file, 'game']),
                    ),
                  })
                }
              />
            ),
          },
      ],
    },
    {
      name: 'developer',
      label: t('Developer'),
      icon: Code,
      settings: [
        EditorWindow.isDev() &&
          toggle(
            'use-vnrt-development-watcher',
            t('Watch changes in game engine (VNRT) sources and auto import them'),
            'useVNRTDevelopmentWatcher',
          ),
      ],
    },
  ];
}
