/** The texts of the built-in vocabulary go through the function that the page hands over, if any. */
let translator: (() => ((text: string) => string) | undefined) | undefined;

export function setTranslator(find: typeof translator): void {
  translator = find;
}

export const translate = (text: string): string => translator?.()?.(text) ?? text;
