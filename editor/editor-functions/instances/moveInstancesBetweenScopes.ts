/*
 * Moves instances from one scene or external layout to another and keeps undo and redo consistent
 * on both sides. The target is resolved, the instances are selected and the target is checked for
 * their objects and layers before anything is edited. Then come two edits, one that inserts into
 * the target and one that removes from the source. Each carries a companion that makes the
 * opposite change in the other list when its step is undone or redone, so either list can take
 * back the whole move.
 */
import type { InitialInstance } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { forgetSteps } from '@editor/project/edits/edit';
import type { StepCompanion } from '@editor/project/edits/History';
import { ReturningInstances } from '@editor/project/edits/ReturningInstances';
import * as z from 'zod';
import { editAsTool } from '../model/editorChanges';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import { scopeArgument } from '../model/scopeArguments';
import { asInstancesScope, type InstancesScope } from '../scopes/instancesScope';
import { resolveScope } from '../scopes/resolveScope';
import { findMissingNames, selectInstances } from './instanceIds';

export const moveInstancesArgument = z
  .strictObject({
    to_scope: scopeArgument(
      ['scene', 'external_layout'],
      'Where they go: it must have their objects and layers.',
    ),
    filter_by_object_names: z.array(z.string().min(1)).optional(),
    filter_by_layer_names: z.array(z.string()).optional().describe('"" is the base layer.'),
    instance_ids: z.array(z.string().min(1)).optional(),
  })
  .describe('Moves the instances that match all given filters (without filters: all) to another place.');

type MoveInstancesArguments = z.output<typeof moveInstancesArgument>;

/**
 * Puts the name of the argument before the error, since the source scope is resolved from an
 * argument of its own and the message alone wouldn't tell which one was wrong.
 */
function resolveTarget(source: InstancesScope, { to_scope }: MoveInstancesArguments): InstancesScope {
  try {
    return asInstancesScope(resolveScope(source.project, to_scope));
  } catch (error) {
    return refuse(`\`move_instances.to_scope\`: ${getErrorMessage(error)}`);
  }
}

/**
 * Ids are looked up only among the instances that pass the filters, so the id of an instance on
 * another layer than those given is reported as missing. One missing id refuses the whole move.
 */
function select(source: InstancesScope, args: MoveInstancesArguments): InitialInstance[] {
  const { filter_by_object_names: objects, filter_by_layer_names: layers, instance_ids: ids } = args;
  // A filter that is absent lets everything through, but an empty list matches nothing.
  const filtered = source.initialInstances.instances.filter(
    ({ objectName, layer }) => (objects?.includes(objectName) ?? true) && (layers?.includes(layer) ?? true),
  );
  if (!ids) return filtered;
  const { selected, missingIds } = selectInstances(filtered, ids);
  if (missingIds.length > 0)
    refuse(
      `\`move_instances.instance_ids\` not found in ${source.label}${objects || layers ? ' (with the given filters)' : ''}: ${quoteNames(missingIds)}. Nothing was moved. Get the ids from \`describe_instances\` on this scope.`,
    );
  return selected;
}

/** Starts with a space, unless it is empty. */
function describeFilters(args: MoveInstancesArguments): string {
  // Each part starts with its own space, so joining with a bare comma still reads well and the
  // result can directly follow a word.
  const { filter_by_object_names: objects, filter_by_layer_names: layers, instance_ids: ids } = args;
  return [
    objects && ` of object(s) ${quoteNames(objects)}`,
    layers && ` on layer(s) ${quoteNames(layers.map((name) => name || '(base layer)'))}`,
    ids && ' with the given ids',
  ]
    .filter(Boolean)
    .join(',');
}

/**
 * Must run before the first edit, as its message promises that nothing was moved.
 */
function checkTargetCanHold(target: InstancesScope, instances: InitialInstance[]): void {
  const { objects, layers } = findMissingNames(target, instances);
  const problems = [
    objects.length > 0 && `it has no object named ${quoteNames(objects)} (nor globally)`,
    layers.length > 0 && `it has no layer named ${quoteNames(layers)}`,
  ].filter(Boolean);
  if (problems.length > 0)
    refuse(
      `Cannot move these instances to ${target.label}: ${problems.join(' and ')}. Nothing was moved. Create the missing objects/layers in the target first (or exclude these instances with the filters). An external layout uses the objects and layers of its associated scene.`,
    );
}

/** Moves all of them, or throws. */
export function moveInstancesBetweenScopes(source: InstancesScope, args: MoveInstancesArguments) {
  if (!source.layout)
    refuse(
      `\`move_instances\` moves the instances of a scene or of an external layout: it is not available on ${source.label}.`,
    );
  const target = resolveTarget(source, args);
  const [from, to] = [source.initialInstances, target.initialInstances];
  // Compares the containers themselves, so different arguments that lead to the same list are
  // caught too.
  if (from === to)
    refuse(
      `\`move_instances.to_scope\` is the same container as \`scope\` (${source.label}): nothing to move. To change the layer of instances, use \`put_2d_instances\`/\`put_3d_instances\` with \`existing_instance_ids\`.`,
    );
  const instances = select(source, args);
  const filters = describeFilters(args);
  // Not an error: filters that match nothing give an answer with `moved` set to null.
  if (instances.length === 0)
    return { message: `No instance${filters} to move in ${source.label}: nothing was moved.`, moved: null };
  checkTargetCanHold(target, instances);

  // Names are sorted before counting and a map keeps the order of insertion, so the summary is
  // sorted: Tree, Coin, Tree gives "1 Coin, 2 Tree".
  const counts = new Map<string, number>();
  for (const name of instances.map(({ objectName }) => objectName).sort())
    counts.set(name, (counts.get(name) ?? 0) + 1);
  const [sourceTarget, targetTarget] = [
    { kind: 'instances', place: source, instances: from },
    { kind: 'instances', place: target, instances: to },
  ] as const;
  // Undo and redo recognize the instances by UUID, which the move keeps, and not by object
  // identity.
  const uuids = new Set(instances.map(({ persistentUuid }) => persistentUuid));
  /** The other half of a step: undoing or redoing it brings the instances back into this list, or takes them out. */
  const follow = (list: EditTarget<'instances'>, bringsBack: 'undo' | 'redo'): StepCompanion => {
    // `bringsBack` is the direction in which this list regains the instances; in the other
    // direction it only loses them. For the source that is undo, for the target redo.
    const returningInstances = new ReturningInstances(list, instances);
    const travel = (direction: 'undo' | 'redo') => () => {
      // The list may be gone by the time the step is undone or redone; then there is nothing to
      // update.
      if (!list.instances.isAlive) return;
      editAsTool(list, () => {
        // Removes them in both directions, so that instances already present in the list aren't
        // doubled by the insertion that may follow.
        list.instances.removeInstances(({ persistentUuid }) => uuids.has(persistentUuid));
        if (direction === bringsBack) returningInstances.insert();
      });
      // Its own step would do it once more.
      forgetSteps(list);
    };
    return { returningInstances, undo: travel('undo'), redo: travel('redo') };
  };
  // The target is filled before the source is emptied, so an error thrown from here ends the
  // function while the source still has its instances. Undoing this step takes them out of the
  // target, and its companion puts them back into the source.
  editAsTool(
    targetTarget,
    () => {
      for (const instance of instances) to.insertInitialInstance(instance);
    },
    { companions: [follow(sourceTarget, 'undo')] },
  );
  // The selection is an array of its own, made by filtering, so it stays complete while the source
  // list changes. The set makes the test for each instance of the source a quick lookup.
  const moved = new Set(instances);
  editAsTool(sourceTarget, () => from.removeInstances((instance) => moved.has(instance)), {
    companions: [follow(targetTarget, 'redo')],
  });
  const summary = Array.from(counts, ([name, count]) => `${count} ${name}`).join(', ');
  return {
    message: `Moved ${moved.size} instance(s)${filters} from ${source.label} to ${target.label} (positions, layers and ids unchanged): ${summary}.`,
    moved: { movedInstancesCount: moved.size, movedInstancesCountByObjectName: Object.fromEntries(counts) },
  };
}
