import type { InitialInstance } from '@core/library';
import type { EditTarget } from './EditTarget';
import { getRecords, holdItems, type Snapshot } from './internal/snapshots';

/**
 * Instances that undoing or redoing a step puts back into another list than its own. Renames and deletions reach them
 * meanwhile, as they do those in the steps of that list.
 */
export class ReturningInstances {
  snapshot: Snapshot;

  constructor(
    readonly target: EditTarget<'instances'>,
    instances: readonly InitialInstance[],
  ) {
    this.snapshot = holdItems(target.instances, instances);
  }

  insert(): void {
    const { instances, place } = this.target;
    for (const record of getRecords(this.snapshot))
      instances.insertNewInitialInstance().load(record, place.project);
  }
}
