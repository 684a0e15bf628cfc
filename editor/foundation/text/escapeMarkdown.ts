/** Escapes inline text for Markdown: names can contain any character. */
export const escapeMarkdown = (text: string): string => text.replace(/[\\`*_[\]<>~|&#!]/g, '\\$&');
