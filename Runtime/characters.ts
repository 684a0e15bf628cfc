/** Each of these characters stands for itself. */
const simpleText = /^[\t\n -\u02ff]*$/;

let segmenter: Intl.Segmenter | undefined;

/** The characters as players see them: an emoji, a flag and a letter with its accents are one each. */
export function splitCharacters(text: string): string[] {
  if (simpleText.test(text)) return text.split('');
  segmenter ??= new Intl.Segmenter();
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}
