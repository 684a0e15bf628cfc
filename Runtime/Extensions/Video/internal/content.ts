/**
 * Defaults for a video's content, from which `VideoContent` takes its type.
 */
export const initialContent = { opacity: 255, loop: false, volume: 100, videoResource: '' };

export type VideoContent = typeof initialContent;
