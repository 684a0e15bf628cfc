import type { Frame } from './Frame';

/** What a hot reload only brings if it may have changed since the running previews got it. */
export type PreviewPart =
  /** The contents of resource files. */
  | 'files'
  /** The JavaScript files of extensions. A page can't run them twice: the game has to start again. */
  | 'sourceFiles';

export function markAsOutdated({ store }: Frame, ...parts: readonly PreviewPart[]): void {
  const { outdatedPreviewParts: known } = store.getState();
  if (parts.some((part) => !known.has(part)))
    store.update({ outdatedPreviewParts: new Set([...known, ...parts]) });
}
