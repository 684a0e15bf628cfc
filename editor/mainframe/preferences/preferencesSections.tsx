/*
 * Builds the sections of the preferences dialog from the current values and from what the
 * environment supports. Three functions return drafts in which a row may be falsy, and
 * getPreferencesSections joins them, removes those rows and then removes the sections left without
 * any. Rows are declared by the preferences for a section name, made by the reset builder, or
 * written out here with their own control. Values are read while building, so the sections must be
 * built again after a change for the controls to show it.
 */
import { aiPreferences } from '@editor/ai/preferences';
import { getShortcut } from '@editor/commands/Command';
import type { LiveMcpServer } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { previewPreferences } from '@editor/preview/preferences';
import { scenePreferences } from '@editor/scene/preferences';
import { storagePreferences } from '@editor/storage/preferences';
import { announcementPreferences } from '@editor/stores/announcements/preferences';
import { msg, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import type { Preference } from '@foundation/preferences/preference';
import { getNativeMenuAccelerator, shortcutPreferences } from '@foundation/preferences/shortcuts';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { formatAcceleratorForDisplay } from '@ui/menus/formatAcceleratorForDisplay';
import { type HiddenNotices, uiPreferences } from '@ui/preferences';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { TextWithLink } from '@ui/text/TextWithLink';
import { builtInThemes } from '@ui/themes/builtInThemes';
import { themePreferences } from '@ui/themes/preferences';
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
import { frameCommands } from '../commands/frameCommands';
import type { MainFrameProps } from '../MainFrameProps';
import { framePreferences } from '../state/preferences';
import { LanguageSelector } from './LanguageSelector';
import { SettingsToggle } from './SettingsRow';
import { makeDeclaredSetting, makeSettingBuilders, type Setting } from './settings';

export interface PreferencesSection {
  name: string;
  label: string;
  icon: LucideIcon;
  /**
   * Not empty in what getPreferencesSections returns: a header or a footer alone doesn't keep a
   * section.
   */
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
  /**
   * May be missing. The folders section then has no row left and disappears.
   */
  renderProjectsFolderPicker: MainFrameProps['renderProjectsFolderPicker'];
}

/** Rows whose condition doesn't hold are falsy. */
type SectionDraft = Omit<PreferencesSection, 'settings'> & {
  settings: (Setting | false | null | undefined)[];
};

/**
 * Counts keys, whatever their values: an entry set to false or undefined still counts.
 */
const hasEntries = (record: object): boolean => Object.keys(record).length > 0;

/** The sections that have something to show, with the current values. */
export function getPreferencesSections(environment: PreferencesEnvironment): PreferencesSection[] {
  // The order here is the order of the result. Falsy rows must go before the sections are counted:
  // without a folder picker, the folders section holds [undefined], whose length is 1, and only
  // becomes an empty list, and so is dropped, once its rows are filtered.
  return [
    ...getInterfaceSections(environment),
    ...getEditorSections(environment),
    ...getOtherSections(environment),
  ]
    .map((section) => ({ ...section, settings: section.settings.filter((setting) => !!setting) }))
    .filter(({ settings }) => settings.length > 0);
}

function getInterfaceSections({ preferences }: PreferencesEnvironment): SectionDraft[] {
  // The name given to declared must be the one that preferences put in their control's section. A
  // name that none of them uses gives an empty list, and a section made only of declared rows,
  // such as "updates", then vanishes without an error.
  const { reset, declared } = makeSettingBuilders(preferences);
  const { defaultEditorMosaicNodes, hiddenAlertMessages, hiddenTutorialHints } = uiPreferences;
  const { themesGuide } = ProductConfig.communityUrls;
  // The name is the key of an editor in the stored layouts and is independent of the row's id: the
  // row "extension-editor-layout" resets the entry "events-functions-extension-editor". Only that
  // entry is cleared, so the layouts of the other editors are kept, and the button is disabled
  // when the entry has no value.
  const resetLayout = (id: string, label: string, name: string) =>
    reset(id, label, !!preferences.get(defaultEditorMosaicNodes)[name], () =>
      preferences.setEntry(defaultEditorMosaicNodes, name, undefined),
    );
  // Unlike a layout, the hidden notices are reset all at once, by storing an empty record. The
  // button is enabled as soon as the record has one key.
  const resetHidden = (id: string, label: string, hidden: Preference<HiddenNotices>) =>
    reset(id, label, hasEntries(preferences.get(hidden)), () => preferences.set(hidden, {}));
  return [
    {
      name: 'general',
      label: t('General'),
      icon: Settings,
      settings: [
        hasService('user') && { id: 'language', label: t('Editor language'), control: <LanguageSelector /> },
        ...declared('general'),
      ],
    },
    {
      name: 'updates',
      label: t('Updates'),
      icon: Download,
      settings: declared('updates'),
    },
    {
      name: 'help',
      label: t('Help and tutorials'),
      icon: CircleHelp,
      settings: [
        resetHidden('hidden-alert-messages', t('Hidden embedded explanations'), hiddenAlertMessages),
        resetHidden('hidden-tutorial-hints', t('Hidden embedded tutorials'), hiddenTutorialHints),
        resetHidden(
          'hidden-announcements',
          t('Hidden announcements'),
          announcementPreferences.hiddenAnnouncements,
        ),
      ],
    },
    {
      name: 'appearance',
      label: t('Appearance'),
      icon: Palette,
      settings: [
        makeDeclaredSetting(preferences, themePreferences.themeName, {
          id: 'ui-theme',
          label: msg('UI Theme'),
          choices: [...builtInThemes.keys()].map((name) => [name, msg(name)]),
        }),
        ...declared('appearance'),
      ],
      footer: !!themesGuide && (
        <TextWithLink id="You can contribute and <0>create your own themes</0>." href={themesGuide} />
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
      settings: declared('dialogs'),
    },
  ];
}

/**
 * The save reminder stores an object, so its toggle is given the two objects that stand for off
 * and on instead of the default booleans. The scene editor's footer has three cases: a warning if
 * 3D rendering isn't supported, a notice if the 3D preference differs from its value when the
 * dialog opened, and otherwise nothing. Switching the preference back therefore removes the
 * notice.
 */
function getEditorSections(environment: PreferencesEnvironment): SectionDraft[] {
  const { preferences, isDesktop, is3DRenderingSupported, initialUse3DEditor } = environment;
  const { declared } = makeSettingBuilders(preferences);
  // The label of the preview window toggle quotes this text. It is worked out from the user's own
  // shortcut map, so the label follows a customized "Close project" shortcut instead of naming a
  // fixed one.
  const closeShortcut = formatAcceleratorForDisplay(
    getNativeMenuAccelerator(
      getShortcut(frameCommands.CLOSE_PROJECT, preferences.get(shortcutPreferences.userShortcutMap)),
    ),
  );
  return [
    {
      name: 'events-sheet',
      label: t('Events Sheet'),
      icon: ListTree,
      settings: declared('events-sheet'),
    },
    {
      name: 'previews',
      label: t('Previews & Saves'),
      icon: Play,
      settings: [
        ...declared('previews'),
        isDesktop &&
          makeDeclaredSetting(preferences, previewPreferences.useShortcutToClosePreviewWindow, {
            id: 'use-shortcut-to-close-preview-window',
            label: msg('Enable "Close project" shortcut ({closeShortcut}) to close preview window', {
              closeShortcut,
            }),
          }),
        makeDeclaredSetting(preferences, framePreferences.displaySaveReminder, {
          id: 'display-save-reminder',
          label: msg('Display save reminder after significant changes in project'),
          toggledValues: [{ activated: false }, { activated: true }],
        }),
      ],
    },
    {
      name: 'scene-editor',
      label: t('Scene editor'),
      icon: Clapperboard,
      settings: declared('scene-editor'),
      footer: is3DRenderingSupported ? (
        preferences.get(scenePreferences.use3DEditor) !== initialUse3DEditor && (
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

/**
 * Both rows read the same status. When it has an error, the label of the second row shows the
 * error in place of the invitation to connect, and the setup button stays available.
 */
function getLiveMcpServerSettings({
  isSupported,
  status,
  setEnabled,
  openSetupDialog,
}: LiveMcpServer): Setting[] {
  // Without a status there is no enabled state to show, so the rows are left out instead of
  // showing a toggle that might be wrong.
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
  const { reset, declared } = makeSettingBuilders(preferences);
  // Read once for both the condition and the state of the reset row. With the generation service
  // the row is present, and disabled if nothing is hidden. Without the service it appears only if
  // some forms are still hidden, so that they can be brought back.
  const hiddenForms = preferences.get(aiPreferences.hiddenAskAiStandAloneForms);
  return [
    {
      name: 'ask-ai',
      label: t('Ask AI'),
      icon: Sparkles,
      settings: [
        ...declared('ask-ai'),
        (hasService('generation') || hasEntries(hiddenForms)) &&
          reset('hidden-ask-ai-forms', t('Hidden Ask AI text inputs'), hasEntries(hiddenForms), () =>
            preferences.set(aiPreferences.hiddenAskAiStandAloneForms, {}),
          ),
        ...(hasService('generation') ? getLiveMcpServerSettings(liveMcpServer) : []),
      ],
    },
    {
      name: 'extensions',
      label: t('Extensions'),
      icon: Blocks,
      settings: declared('extensions'),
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
            value: preferences.get(storagePreferences.newProjectsDefaultFolder),
            // Stores the folder under the same preference that supplies the picker's value, so the
            // next build shows the new choice.
            onChange: (folder) => preferences.set(storagePreferences.newProjectsDefaultFolder, folder),
          }),
        },
      ],
    },
    {
      name: 'contributor',
      label: t('Contributor options'),
      icon: HeartHandshake,
      settings: declared('contributor'),
    },
    {
      name: 'other',
      label: t('Advanced'),
      icon: Wrench,
      settings: [
        ...declared('other'),
        isDesktop &&
          preferences.get(framePreferences.disableNpmScriptConfirmation) && {
            id: 'npm-script-confirmation',
            label: t('npm script security warning'),
            control: (
              <FlatButton
                label={t('Re-enable')}
                onClick={() => {
                  // The row is only built while this flag is set, so clearing it also makes the
                  // row disappear at the next build.
                  preferences.set(framePreferences.disableNpmScriptConfirmation, false);
                  // Clearing the flag isn't all: each project already in the map stays there, but
                  // its value becomes "game" whatever it was. A map with "a" set to another value
                  // and "b" set to "game" ends up with "game" for both. If no map is stored, an
                  // empty one is written.
                  const files = Object.keys(preferences.get(framePreferences.trustedProjects) ?? {});
                  preferences.set(
                    framePreferences.trustedProjects,
                    Object.fromEntries(files.map((file) => [file, 'game'])),
                  );
                }}
              />
            ),
          },
      ],
    },
    {
      name: 'developer',
      label: t('Developer'),
      icon: Code,
      settings: declared('developer'),
    },
  ];
}
