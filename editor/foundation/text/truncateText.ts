export const truncateText = (text: string, maxLength: number): string =>
  text.length <= maxLength ? text : `${text.slice(0, maxLength)}...`;

/** For names inside of sentences that AI models read: a name with line breaks could pass as sentences of its own. */
export const toShortLine = (text: string): string => truncateText(text.replace(/\s+/g, ' ').trim(), 80);
