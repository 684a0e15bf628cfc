/*
 * Arranges layouts in a folder tree, where a stored node names its item under layoutName.
 */
import type { Layout } from '../../project/Layout';
import { FolderOrItem } from './FolderOrItem';

export class LayoutFolderOrLayout extends FolderOrItem<Layout> {
  static override readonly trackedName = 'LayoutFolderOrLayout';

  protected get itemKey(): string {
    return 'layoutName';
  }
}
