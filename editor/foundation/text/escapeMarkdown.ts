/** Lets Markdown show a text as it is, within a line: names can have any sign in them. */
export const escapeMarkdown = (text: string): string => text.replace(/[\\`*_[\]<>~|&#!]/g, '\\$&');
