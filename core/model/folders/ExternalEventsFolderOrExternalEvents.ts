/*
 * Arranges external events in a folder tree, where a stored node names its item under
 * externalEventsName.
 */
import type { ExternalEvents } from '../../project/ExternalEvents';
import { FolderOrItem } from './FolderOrItem';

export class ExternalEventsFolderOrExternalEvents extends FolderOrItem<ExternalEvents> {
  static override readonly trackedName = 'ExternalEventsFolderOrExternalEvents';

  protected get itemKey(): string {
    return 'externalEventsName';
  }
}
