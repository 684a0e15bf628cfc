import { definePreferences, preference } from '@foundation/preferences/preference';

const renamedThemes = new Map([
  ['Varnoth default', 'Classic Light'],
  ['Dark', 'Blue Dark'],
  ['Varnoth default Dark', 'Vacuum'],
  ['Varnoth default Light', 'Classic Light'],
]);

/** The entry script reads these, so they have no controls here, which would load the texts of the interface. */
export const themePreferences = definePreferences({
  themeName: preference('Vacuum', undefined, (stored) =>
    typeof stored === 'string' ? (renamedThemes.get(stored) ?? stored) : undefined,
  ),
  /** Decides in which direction texts run. The interface is only available in English. */
  language: preference('en', undefined, () => 'en'),
});
