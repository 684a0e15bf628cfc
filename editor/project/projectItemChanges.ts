import type { ExternalLayout, Layout } from '@core/library';

/** An item that was renamed outside of the editor's screens. */
export interface RenamedProjectItem {
  kind:
    | 'scene'
    | 'external-layout'
    | 'gameplay-test'
    | 'extension'
    | 'custom-object'
    | 'custom-behavior'
    | 'function';
  oldName: string;
  newName: string;
  extensionName?: string;
  behaviorName?: string;
  objectName?: string;
}

/** An extension, or a part of one, that is about to be deleted. */
export interface ExtensionItemToDelete {
  kind: 'extension' | 'custom-object' | 'custom-object-variant' | 'custom-behavior' | 'function';
  extensionName: string;
  objectName?: string;
  variantName?: string;
  functionName?: string;
  behaviorName?: string;
}

/** A scene, or an external layout, that is about to be deleted. */
export type SceneToDelete = { scene: Layout } | { externalLayout: ExternalLayout };

/** A gameplay test that is about to be deleted, by the name that its tab has. */
export interface GameplayTestToDelete {
  gameplayTestProjectItemName: string;
}

/** Whose gameplay tests are meant. */
export type GameplayTestScope = { type: 'project' } | { type: 'extension'; extensionName: string };
