/*
 * Removes instances from a scope in one edit and returns a message listing the ids removed. Given
 * ids take precedence; without ids, the brush picks the instances of the named object on the layer
 * whose position lies within its radius. Everything to remove is gathered first, so a call that
 * matches nothing is refused before the edit starts.
 */
import type { InitialInstance } from '@core/library';
import { editAsTool } from '../../model/editorChanges';
import { refuse } from '../../model/results';
import { add } from '../boxes';
import { getInstanceId } from '../instanceIds';
import {
  countAxes,
  countInstances,
  describeMissingIds,
  getPosition,
  idsAdvice,
  listIds,
  type PutRequest,
  readVector,
  selectExistingInstances,
} from './PutRequest';

function findInstancesUnderBrush({ mode, args, scope, layerName }: PutRequest): InitialInstance[] {
  const center = readVector(args.brush_position, countAxes(mode));
  // Without a readable position the brush matches nothing, which ends in the refusal of
  // eraseInstances.
  if (!center) return [];
  return scope.initialInstances.instances.filter(
    (instance) =>
      instance.objectName === args.object_name &&
      instance.layer === layerName &&
      Math.hypot(...add(getPosition(instance, mode), center, -1)) <= (args.brush_size ?? 0),
  );
}

/** Returns the message. */
export function eraseInstances(request: PutRequest): string {
  const { scope } = request;
  const { selected, missingIds } = selectExistingInstances(request);
  // If ids were given but none exist, the brush is not tried instead.
  const erased = new Set(request.ids.length > 0 ? selected : findInstancesUnderBrush(request));
  if (erased.size === 0) {
    const reason =
      missingIds.length > 0
        ? `None of the specified instance ids were found: ${missingIds.join(', ')}.`
        : 'No instance matched the brush (check `object_name`, the layer and the brush position/size).';
    refuse(`No instance was erased. ${reason} ${idsAdvice}`);
  }
  // The ids are read before the edit, while the instances are still in the container.
  const ids = Array.from(erased, getInstanceId);
  editAsTool(
    { kind: 'instances', place: scope, instances: scope.initialInstances },
    () => scope.initialInstances.removeInstances((instance) => erased.has(instance)),
    { changed: [] },
  );
  return [`Erased ${countInstances(ids.length)} (${listIds(ids)}).`, ...describeMissingIds(missingIds)].join(
    ' ',
  );
}
