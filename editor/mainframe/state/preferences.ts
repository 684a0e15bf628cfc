import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { definePreferences, isUsable, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';

/** Scripts also need the confirmation to be disabled. */
export type ProjectTrust = 'game' | 'game and scripts';

const noteIfInBrowser = isDesktop ? undefined : msg('Only has an effect in the desktop app.');

/** The preferences of the frame itself, and of the features that are only announced so far. */
export const framePreferences = definePreferences({
  autoOpenMostRecentProject: preference(true, {
    section: 'general',
    id: 'auto-open-most-recent-project',
    label: msg('Automatically re-open the project edited during last session'),
    note: noteIfInBrowser,
  }),
  /** Whether the next start opens the project again. */
  hasProjectOpened: preference(false),
  /** What projects may do without a question, by `getTrustKey`. Null until the question exists. */
  trustedProjects: preference<Readonly<Record<string, ProjectTrust>> | null>(null, undefined, (stored) =>
    isUsable(stored, {}) ? (stored as Record<string, ProjectTrust>) : null,
  ),
  displaySaveReminder: preference({ activated: true }),
  autoDownloadUpdates: preference(true, {
    section: 'updates',
    id: 'auto-download-updates',
    label: msg('Auto download and install updates (recommended)'),
    isShown: () => hasService('release'),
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
