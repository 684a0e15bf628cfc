/** What the writer and the parser of EventScript agree on. */

/** Opens and closes the code of a `js` event. */
export const codeDelimiter = '"""';

export const splitLines = (text: string): string[] => text.split(/\r?\n/);

/** The first line of a `js` event. Captures the `disabled` prefix and the objects. */
export const codeOpening = /^\s*(disabled\s+)?js\s*(?:\(([^)]*)\)\s*)?"""/;

export const closesCode = (line: string): boolean => line.trimStart().startsWith(codeDelimiter);

/** A comment that the writer puts in place of something that it doesn't show. */
export const omissionComment =
  /^\s*# (\.\.\. \d+ (sub-event|other event|line)\(s\)|\((event of type|event event-|this action could not|output truncated))/;
