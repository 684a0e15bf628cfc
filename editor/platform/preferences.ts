import { definePreferences, preference } from '@foundation/preferences/preference';

export const platformPreferences = definePreferences({
  /** Games platforms that projects name, and the user has agreed to. */
  agreedPlatforms: preference<readonly string[]>([]),
});
