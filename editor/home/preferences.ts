import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';
import type { TaskChange } from './learn/courseProgress';

export const homePreferences = definePreferences({
  showCreateSectionByDefault: preference(false, {
    section: 'general',
    id: 'show-create-section-by-default',
    label: msg('Show the "Create" section by default when opening the editor'),
    // Without it, the home page has no other section.
    isShown: () => hasService('asset'),
  }),
  autoDisplayChangelog: preference(true, {
    section: 'updates',
    id: 'auto-display-changelog',
    label: msg("Display What's New when a new version is launched (recommended)"),
    isShown: () => hasService('release'),
  }),
  /** Ticks in courses that the service doesn't know yet: by user, then by course. */
  unsavedCourseTasks: preference<Readonly<Record<string, Readonly<Record<string, readonly TaskChange[]>>>>>(
    {},
  ),
});
