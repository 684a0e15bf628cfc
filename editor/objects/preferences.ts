import { definePreferences, preference } from '@foundation/preferences/preference';

export const objectPreferences = definePreferences({
  showEffectParameterNames: preference(false),
});
