/*
 * Arranges external layouts in a folder tree, where a stored node names its item under
 * externalLayoutName.
 */
import type { ExternalLayout } from '../../project/ExternalLayout';
import { FolderOrItem } from './FolderOrItem';

export class ExternalLayoutFolderOrExternalLayout extends FolderOrItem<ExternalLayout> {
  static override readonly trackedName = 'ExternalLayoutFolderOrExternalLayout';

  protected get itemKey(): string {
    return 'externalLayoutName';
  }
}
