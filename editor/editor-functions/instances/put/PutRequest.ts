/** A call of `put_2d_instances` or `put_3d_instances`, in the terms that both share. */
import type { InitialInstance, vnObject } from '@core/library';
import { getInstancesOfObject } from '@editor/project/objects/instances';
import * as z from 'zod';
import { quoteNames, refuse } from '../../model/results';
import { getLayerNames, type InstancesScope, instancesScopeArgument } from '../../scopes/instancesScope';
import type { Vector } from '../boxes';
import { getInstanceId, selectInstances } from '../instanceIds';
import type { ObjectSizeInfo } from '../objectSizes';
import type { SurfaceMode } from '../surfaces/raycasts';
import type { SurfaceArgument, SurfaceOptions } from '../surfaces/surfaceOptions';
import type { PositioningBrush } from './brushes';

export const maxNewInstances = 10_000;
/**
 * Applies to the radius of the brush and, through `readVector`, to each number of a vector, on
 * both sides of zero.
 */
export const maxMagnitude = 1e9;

export const commonPutArguments = z.object({
  scope: instancesScopeArgument,
  object_name: z.string().optional().describe('Required to create instances.'),
  layer_name: z.string().describe('"" is the base layer. Existing instances move to this layer too.'),
  existing_instance_ids: z
    .string()
    .optional()
    .describe('Comma-separated ids from `describe_instances`: the instances to move, change or erase.'),
  new_instances_count: z
    .int()
    .min(0)
    .max(maxNewInstances)
    .optional()
    .describe('By default 1, or 0 with `existing_instance_ids`.'),
  brush_size: z
    .number()
    .min(0)
    .max(maxMagnitude)
    .optional()
    .describe('The radius of the random and erase brushes.'),
  instances_hidden: z.boolean().optional().describe('Hidden when the scene starts.'),
});

export type Anchor = 'origin' | 'min_corner' | 'center' | 'bottom_center';

/**
 * Holds the arguments of both tools, so those that the shared schema lacks are optional, except
 * for the kind of brush. Positions and sizes are still text here.
 */
export interface PutArguments extends z.output<typeof commonPutArguments> {
  brush_kind: PositioningBrush | 'none' | 'erase';
  brush_position?: string;
  brush_end_position?: string;
  brush_position_anchor?: Anchor;
  row_count?: number;
  column_count?: number;
  instances_size?: string;
  /** An angle in 2D, three in 3D. */
  instances_rotation?: number | string;
  instances_z_order?: number;
  instances_opacity?: number;
  drop_to_surface?: SurfaceArgument;
}

/**
 * What a call asks for, together with what was looked up for it. `object` can be null when a call
 * only names existing instances, so code that needs an object has to check.
 */
export interface PutRequest {
  mode: SurfaceMode;
  args: PutArguments;
  scope: InstancesScope;
  brush: PutArguments['brush_kind'];
  layerName: string;
  ids: string[];
  /** The one that was named; in 3D also the one of all instances that were. */
  object: vnObject | null;
  sizeInfo: ObjectSizeInfo | null;
  drop: SurfaceOptions | null;
}

/**
 * The length of the vectors in each mode. `readVector` takes it as a count and `getPosition` cuts
 * to it, so that vectors of the same request can be combined axis by axis.
 */
export const countAxes = (mode: SurfaceMode): number => (mode === '2d' ? 2 : 3);

export const getPosition = (instance: InitialInstance, mode: SurfaceMode): Vector =>
  [instance.getX(), instance.getY(), instance.getZ()].slice(0, countAxes(mode));

/** The first numbers of a comma-separated text. Null if it has too few. */
export function readVector(text: string | undefined, count: number): Vector | null {
  // `split` stops after `count` parts, so "1, 2, 3" read for two axes gives 1 and 2. `parseFloat`
  // skips leading spaces and ignores what follows a number: "10px" is 10.
  const numbers = (text ?? '').split(',', count).map((part) => Number.parseFloat(part));
  // The comparison is false for NaN and for infinite numbers as well, so one part that isn't a
  // number makes the whole vector null. Absent text becomes a single NaN and gives null too.
  return numbers.length === count && numbers.every((value) => Math.abs(value) <= maxMagnitude)
    ? numbers
    : null;
}

export const describeLayer = (name: string): string => (name ? `layer "${name}"` : 'the base layer ("")');

/**
 * The adjective must bring its own trailing space, as it is put right before the noun.
 */
export const countInstances = (count: number, adjective = ''): string =>
  `${count} ${adjective}instance${count > 1 ? 's' : ''}`;

const maxListedIds = 100;

export function listIds(ids: readonly string[]): string {
  // Keeps answers short when thousands of instances are created: of 130 ids, the first 100 are
  // listed, followed by "and 30 more".
  const more = ids.length > maxListedIds ? ` and ${ids.length - maxListedIds} more` : '';
  return `id${ids.length > 1 ? 's' : ''}: ${ids.slice(0, maxListedIds).join(', ')}${more}`;
}

export const idsAdvice =
  'Call `describe_instances` to get valid ids (the `id` field of each instance), and check the scene and layer names.';

export const describeMissingIds = (ids: readonly string[]): string[] =>
  ids.length > 0 ? [`Instance ids not found: ${ids.join(', ')}. Verify ids and layer names.`] : [];

/**
 * Returns the name to use for a layer that may have been named loosely, or throws with the names
 * that exist.
 */
export function resolveLayerName(scope: InstancesScope, name: string): string {
  // The exact name goes first, so a layer that is really called "Base" is found before that word
  // is taken to mean the base layer.
  if (scope.layersContainer.hasLayerNamed(name)) return name;
  // The base layer's real name is an empty string, but "base" in any case is accepted for it.
  if (!name || name.trim().toLowerCase() === 'base') return '';
  const layers = getLayerNames(scope).map((each) => (each ? quoteNames([each]) : '"" (the base layer)'));
  return refuse(
    `Layer not found: ${name} in ${scope.label}. Existing layers: ${layers.join(', ')}. Use one of them, or add the layer first with \`change_scene_properties_layers_effects_groups\` (a \`changed_layers\` entry creates the layer when its \`layer_name\` does not exist yet).`,
  );
}

/** Their UUIDs; none if the object has no instance at all. Throws if it only has some on other layers. */
export function findObjectInstancesOnLayer(
  scope: InstancesScope,
  objectName: string,
  layerName: string,
): string[] {
  const all = getInstancesOfObject(scope.initialInstances, objectName);
  const onLayer = all.filter((instance) => instance.layer === layerName);
  // Having no instance anywhere and having none on this layer are kept apart: the first returns an
  // empty list and leaves the decision to the caller, the second suggests a wrong layer name and
  // is refused with the layers that do have some.
  if (all.length > 0 && onLayer.length === 0) {
    const layers = [...new Set(all.map((instance) => describeLayer(instance.layer)))];
    refuse(
      `"${objectName}" has no instance on ${describeLayer(layerName)}: its instances are on ${layers.join(', ')}. Nothing was changed. Pass their layer as \`layer_name\`, or their \`existing_instance_ids\` (from \`describe_instances\`).`,
    );
  }
  return onLayer.map((instance) => instance.getPersistentUuid());
}

/** Throws if an id names an instance of another object than `object_name`. */
export function selectExistingInstances({ scope, ids, args: { object_name: name } }: PutRequest) {
  // Searches all layers, because existing instances may be moved to the requested one. Ids that
  // match nothing don't throw: they are returned in `missingIds` for the caller to report.
  const selection = selectInstances(scope.initialInstances.instances, ids);
  // Without an object name there are no strangers, and instances of several objects may be
  // selected together. With one, all mismatches are collected first, so that a single message
  // names them all.
  const strangers = selection.selected
    .filter((instance) => name && instance.objectName !== name)
    .map((instance) => `"${getInstanceId(instance)}" (instance of "${instance.objectName}")`);
  if (strangers.length > 0)
    refuse(
      `These \`existing_instance_ids\` do not belong to object "${name}": ${strangers.join(', ')}. Nothing was changed. Pass ids of "${name}" instances (from \`describe_instances\`), fix \`object_name\`, or omit \`object_name\` to target these instances.`,
    );
  return selection;
}
