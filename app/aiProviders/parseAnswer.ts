/** Reads the JSON object that a model was asked for. */

/** Some models write the line breaks of a script as they are, which JSON doesn't allow in a string. */
export function escapeLineBreaks(json: string): string {
  let isInString = false;
  return json.replace(/\\.|["\n\r\t]/gs, (found) => {
    if (found === '"') isInString = !isInString;
    return isInString && found < ' ' ? JSON.stringify(found).slice(1, -1) : found;
  });
}

/** Some models think aloud first. */
export const withoutThoughts = (answer: string): string => answer.replace(/^.*<\/think>\s*/s, '');

/** The object can have text around it, but no thoughts. Throws if there is none. */
export const parseAnswer = (text: string): unknown =>
  JSON.parse(escapeLineBreaks(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)));
