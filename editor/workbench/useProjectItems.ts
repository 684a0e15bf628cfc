import type { Test } from '@core/library';
import type {
  ExtensionItemToDelete,
  GameplayTestScope,
  GameplayTestToDelete,
  RenamedProjectItem,
  SceneToDelete,
} from '@editor/project/projectItemChanges';
import { useWorkbench } from './Workbench';

export interface GameplayTestsCallbacks {
  onOpenGameplayTest(scope: GameplayTestScope, testName: string): void;
  onRenameGameplayTest(scope: GameplayTestScope, oldName: string, newName: string): void;
  onDeleteGameplayTest(scope: GameplayTestScope, test: Test): Promise<boolean>;
  onRunGameplayTest(scope: GameplayTestScope, testName: string): void;
}

/** Keeps tabs in step with the items that an editor or a tool adds, renames or deletes. */
export interface ProjectItems {
  gameplayTestsCallbacks: GameplayTestsCallbacks;
  onExtractAsExternalLayout(name: string): void;
  onExtractAsEventBasedObject(extensionName: string, objectName: string): void;
  onProjectItemRenamedOutsideEditor(item: RenamedProjectItem): void;
  /** The deletions resolve once the tabs are closed. */
  onWillDeleteScene(deletion: SceneToDelete): Promise<void>;
  onWillDeleteGameplayTest(deletion: GameplayTestToDelete): Promise<void>;
  onWillDeleteExtensionItem(item: ExtensionItemToDelete): Promise<void>;
}

export const useProjectItems = (): ProjectItems => useWorkbench().projectItems;
