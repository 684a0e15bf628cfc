import { definePreferences, preference } from '@foundation/preferences/preference';

export const announcementPreferences = definePreferences({
  /** True under the identifier of an announcement that the user has dismissed. */
  hiddenAnnouncements: preference<Readonly<Record<string, boolean>>>({}),
});
