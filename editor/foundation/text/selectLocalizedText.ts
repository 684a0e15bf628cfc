/** A plain string, or strings by language code. */
export type LocalizedText = string | Record<string, string>;

/** The text for the language in use, else for its main language, else the English one, else any. */
export function selectLocalizedText(
  { locale }: { locale: string },
  text: LocalizedText | null | undefined,
): string {
  if (typeof text === 'string') return text;
  if (typeof text !== 'object' || text === null) return '';
  const texts = [text[locale], text[locale.split('-')[0]!], text['en'], ...Object.values(text)];
  return texts.find((each) => typeof each === 'string' && each) ?? '';
}
