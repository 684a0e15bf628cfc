/**
 * Holds the defaults of a new light, and derives the content type from them.
 */
export const initialContent = { radius: 50, color: '255;255;255', debugMode: false, texture: '' };

export type LightContent = typeof initialContent;
