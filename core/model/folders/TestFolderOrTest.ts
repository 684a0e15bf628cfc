/*
 * Arranges tests in a folder tree, where a stored node names its item under testName.
 */
import type { Test } from '../tests/Test';
import { FolderOrItem } from './FolderOrItem';

export class TestFolderOrTest extends FolderOrItem<Test> {
  static override readonly trackedName = 'TestFolderOrTest';

  protected get itemKey(): string {
    return 'testName';
  }
}
