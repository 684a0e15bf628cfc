/*
 * Builds the list of languages from the metadata of two catalogues and stores the chosen code in
 * the language preference. How complete a translation is decides its place in the list, its label
 * and whether it can be chosen.
 */
import { t } from '@foundation/i18n';
import { localesMetadata, secondCatalogueLocalesMetadata } from '@foundation/locales';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { SelectOption } from '@ui/fields/SelectOption';
import { themePreferences } from '@ui/themes/preferences';
import { SettingsSelect } from './SettingsRow';

/** Languages with fewer translated texts come last, with their percentage. */
const usableRatio = 0.3;

function getLanguageOptions(): { value: string; label: string; disabled?: boolean }[] {
  // English is left out here because it is put at the top by hand below.
  const options = localesMetadata
    .filter(({ languageCode: code }) => code !== 'en' && (code !== 'pseudo_LOCALE' || EditorWindow.isDev()))
    .map(({ languageCode, languageName, languageNativeName, translationRatio }) => {
      const second = secondCatalogueLocalesMetadata.find((locale) => locale.languageCode === languageCode);
      // A language missing from the second catalogue counts as 0 there. With 0.8 and 0.4 the ratio
      // is 0.6, which is usable; with 0.5 and no second entry it is 0.25, so the label says "25%
      // translated".
      const ratio = (translationRatio + (second?.translationRatio ?? 0)) / 2;
      const isUsable = ratio >= usableRatio;
      const details = isUsable
        ? languageName
        : t('{languageName} - {percent}% translated', { languageName, percent: Math.round(100 * ratio) });
      return {
        value: languageCode,
        label: `${languageNativeName} (${details})`,
        disabled: ratio === 0,
        isUsable,
      };
    });
  // Filtering twice keeps the metadata's order within both groups.
  return [
    { value: 'en', label: t('English (default)') },
    ...options.filter(({ isUsable }) => isUsable),
    ...options.filter(({ isUsable }) => !isUsable),
  ];
}

export function LanguageSelector() {
  const { set } = usePreferences();
  const language = usePreference(themePreferences.language);
  return (
    <SettingsSelect value={language} onChange={(code) => set(themePreferences.language, code)}>
      {getLanguageOptions().map(({ value, label, disabled }) => (
        <SelectOption key={value} value={value} label={label} disabled={disabled} shouldNotTranslate />
      ))}
    </SettingsSelect>
  );
}
