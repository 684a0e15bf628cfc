/** What has a tab of its own, or a place in that of its extension. */
export type ProjectItemType =
  | 'scene'
  | 'external-events'
  | 'external-layout'
  | 'gameplay-test'
  | 'extension'
  | 'custom-object'
  | 'custom-object-variant'
  | 'custom-behavior'
  | 'function';

export interface ProjectItemReference {
  kind: ProjectItemType;
  name: string;
  /** The extension that holds it. */
  extensionName?: string;
  /** The custom object or behavior whose variant or function it is. */
  objectName?: string;
  behaviorName?: string;
}

/** A new item has no `from`, and a deleted one no `to`. */
export interface ProjectItemChange {
  from: ProjectItemReference | null;
  to: ProjectItemReference | null;
}

/** Whose gameplay tests are meant. */
export type GameplayTestScope = { type: 'project' } | { type: 'extension'; extensionName: string };
