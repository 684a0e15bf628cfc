/** Each of these characters stands for itself. */
const simpleText = /^[\t\n -\u02ff]*$/;

// Browsers of before 2024 may lack it.
const segmenter = typeof Intl.Segmenter === 'function' ? new Intl.Segmenter() : null;

/** The characters as players see them: an emoji, a flag and a letter with its accents are one each. */
export function splitCharacters(text: string): string[] {
  if (simpleText.test(text)) return text.split('');
  return segmenter ? Array.from(segmenter.segment(text), ({ segment }) => segment) : [...text];
}
