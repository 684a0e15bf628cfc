import type { Test } from '@core/library';
import type { GameplayTestScope } from '@editor/project/items/ProjectItemChange';
import { useWorkbench } from './Workbench';

export interface GameplayTestsCallbacks {
  onOpenGameplayTest(scope: GameplayTestScope, testName: string): void;
  onRenameGameplayTest(scope: GameplayTestScope, oldName: string, newName: string): void;
  /** Asks first. `onConfirmed` is called while the test is still there. */
  onDeleteGameplayTest(scope: GameplayTestScope, test: Test, onConfirmed?: () => void): Promise<boolean>;
  onRunGameplayTest(scope: GameplayTestScope, testName: string): void;
}

/** What the frame does with items of the project beyond editing them. */
export interface ProjectItems {
  gameplayTestsCallbacks: GameplayTestsCallbacks;
  onExtractAsExternalLayout(name: string): void;
  onExtractAsEventBasedObject(extensionName: string, objectName: string): void;
}

export const useProjectItems = (): ProjectItems => useWorkbench().projectItems;
