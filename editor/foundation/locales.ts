/**
 * The languages that the language settings offer. The interface is in English whatever is chosen; the ratios say how
 * much of its texts was translated when the build was made.
 */
export interface LocaleMetadata {
  languageCode: string;
  languageName: string;
  languageNativeName: string;
  translationRatio: number;
}

const languages: [code: string, name: string, nativeName: string][] = [
  ['af_ZA', 'Afrikaans', 'Afrikaans'],
  ['ar_SA', 'Arabic', 'العربية'],
  ['az_AZ', 'Azerbaijani', 'Azərbaycan dili'],
  ['bg_BG', 'Bulgarian', 'Български'],
  ['bn_BD', 'Bengali', 'বাংলা'],
  ['br_FR', 'Breton', 'Brezhoneg'],
  ['ca_ES', 'Catalan', 'Català'],
  ['cs_CZ', 'Czech', 'Čeština'],
  ['da_DK', 'Danish', 'Dansk'],
  ['de_DE', 'German', 'Deutsch'],
  ['el_GR', 'Greek', 'Ελληνικά'],
  ['en', 'English', 'English'],
  ['eo_UY', 'Esperanto', 'Esperanto'],
  ['es_ES', 'Spanish', 'Español'],
  ['fa_IR', 'Persian', 'فارسی'],
  ['fi_FI', 'Finnish', 'Suomi'],
  ['fil_PH', 'Filipino', 'Filipino'],
  ['fr_FR', 'French', 'Français'],
  ['ha_HG', 'Hausa', 'Hausa'],
  ['he_IL', 'Hebrew', 'עברית'],
  ['hi_IN', 'Hindi', 'हिन्दी'],
  ['hu_HU', 'Hungarian', 'Magyar'],
  ['id_ID', 'Indonesian', 'Bahasa Indonesia'],
  ['ig_NG', 'Igbo', 'Asụsụ Igbo'],
  ['it_IT', 'Italian', 'Italiano'],
  ['ja_JP', 'Japanese', '日本語'],
  ['ka_GE', 'Georgian', 'ქართული'],
  ['km_KH', 'Khmer', 'ភាសាខ្មែរ'],
  ['ko_KR', 'Korean', '한국어'],
  ['lt_LT', 'Lithuanian', 'Lietuvių'],
  ['lv_LV', 'Latvian', 'Latviešu'],
  ['mr_IN', 'Marathi', 'मराठी'],
  ['ms_MY', 'Malay', 'Bahasa Melayu'],
  ['my_MM', 'Burmese', 'မြန်မာဘာသာ'],
  ['nl_NL', 'Dutch', 'Nederlands'],
  ['no_NO', 'Norwegian', 'Norsk'],
  ['pl_PL', 'Polish', 'Polski'],
  ['pseudo_LOCALE', 'For development only', 'Pseudolocalization'],
  ['pt_BR', 'Brazilian Portuguese', 'Português brasileiro'],
  ['pt_PT', 'Portuguese', 'Português'],
  ['ro_RO', 'Romanian', 'Română'],
  ['ru_RU', 'Russian', 'Русский'],
  ['si_LK', 'Sinhala', 'සිංහල'],
  ['sk_SK', 'Slovak', 'Slovenčina'],
  ['sl_SI', 'Slovenian', 'Slovenščina'],
  ['sq_AL', 'Albanian', 'Shqip'],
  ['sr_CS', 'Serbian (Latin)', 'Srpski'],
  ['sr_SP', 'Serbian', 'Српски'],
  ['sv_SE', 'Swedish', 'Svenska'],
  ['sw_KE', 'Swahili', 'Kiswahili'],
  ['ta_IN', 'Tamil', 'தமிழ்'],
  ['th_TH', 'Thai', 'ไทย'],
  ['tr_TR', 'Turkish', 'Türkçe'],
  ['uk_UA', 'Ukrainian', 'Українська'],
  ['ur_PK', 'Urdu', 'اردو'],
  ['uz_UZ', 'Uzbek', 'Oʻzbekcha'],
  ['vi_VN', 'Vietnamese', 'Tiếng Việt'],
  ['yo_NG', 'Yoruba', 'Èdè Yorùbá'],
  ['zh_CN', 'Chinese Simplified', '简体中文'],
  ['zh_TW', 'Chinese Traditional', '繁體中文'],
];

export const localesMetadata: readonly LocaleMetadata[] = languages.map(
  ([languageCode, languageName, languageNativeName]) => ({
    languageCode,
    languageName,
    languageNativeName,
    translationRatio: languageCode === 'en' ? 1 : 0,
  }),
);

const untranslatedInSecondCatalogue = new Set(
  'af_ZA az_AZ bg_BG bn_BD br_FR en ha_HG he_IL ig_NG ka_GE km_KH lv_LV mr_IN ms_MY my_MM ro_RO sw_KE ur_PK uz_UZ'.split(
    ' ',
  ),
);

/** The same languages with the ratios of the second message catalogue, which lacks two of them. */
export const secondCatalogueLocalesMetadata: readonly LocaleMetadata[] = localesMetadata
  .filter(({ languageCode }) => languageCode !== 'pseudo_LOCALE' && languageCode !== 'ta_IN')
  .map((locale) => ({
    ...locale,
    translationRatio: untranslatedInSecondCatalogue.has(locale.languageCode) ? 0 : 0.98,
  }));
