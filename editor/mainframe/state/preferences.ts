import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';

const noteIfInBrowser = isDesktop ? undefined : msg('Only has an effect in the desktop app.');

/** The preferences of the frame itself, and of the features that are only announced so far. */
export const framePreferences = definePreferences({
  autoOpenMostRecentProject: preference(true, {
    section: 'general',
    id: 'auto-open-most-recent-project',
    label: msg('Automatically re-open the project edited during last session'),
    note: noteIfInBrowser,
  }),
  displaySaveReminder: preference({ activated: true }),
  showAiAskButtonInTitleBar: preference(true, {
    section: 'ask-ai',
    id: 'show-ask-ai-button-in-title-bar',
    label: msg('Show "Ask AI" button in the title bar'),
    isShown: () => hasService('generation'),
  }),
  showExperimentalExtensions: preference(false, {
    section: 'extensions',
    id: 'show-experimental-extensions',
    label: msg('Show experimental extensions in the list of extensions'),
    note: msg('No effect in this version: it has no extension store.'),
  }),
  showInAppTutorialDeveloperMode: preference(false, {
    section: 'contributor',
    id: 'show-in-app-tutorial-developer-mode',
    label: msg('Show button to load guided lesson from file and test it'),
    note: msg('No effect in this version: it has no guided lessons.'),
  }),
  useBackgroundSerializerForSaving: preference(false, {
    section: 'other',
    id: 'use-background-serializer-for-saving',
    label: msg('Use experimental background serializer for saving projects'),
    note: noteIfInBrowser,
  }),
  canonicalEventSerialization: preference(false),
  disableNpmScriptConfirmation: preference(false),
  useVNRTDevelopmentWatcher: preference(true, {
    section: 'developer',
    id: 'use-vnrt-development-watcher',
    label: msg('Watch changes in game engine (VNRT) sources and auto import them'),
    isShown: () => EditorWindow.isDev(),
  }),
});
