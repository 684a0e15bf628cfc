/** The strings of the built-in vocabulary go through the page's translation function, if any. */
let translator: (() => ((text: string) => string) | undefined) | undefined;

export function setTranslator(find: typeof translator): void {
  translator = find;
}

export const translate = (text: string): string => translator?.()?.(text) ?? text;
