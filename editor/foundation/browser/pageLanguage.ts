/** Tells the browser which language the page's text is in. Takes a locale code such as "pt_BR". */
export function setLanguageOnDocument(code: string): void {
  const language = code.replace('_', '-');
  document.documentElement.setAttribute('lang', language);
  document.documentElement.setAttribute('xml:lang', language);
  let meta = document.querySelector('meta[http-equiv="Content-Language"]');
  if (!meta) {
    meta = document.createElement('meta');
    meta.setAttribute('http-equiv', 'Content-Language');
    document.head.append(meta);
  }
  meta.setAttribute('content', language);
}

/** The language that the browser prefers, as a locale code: "pt_BR". */
export const getBrowserLanguage = (): string => navigator.language.replace('-', '_');
