/*
 * Declares the 2D and 3D tools that place, change and erase instances. Both spread the same common
 * arguments, add those of their own dimension and pass their whole context to `putInstances` with
 * "2d" or "3d", which does the work. What is written here is the argument schemas and the text
 * that the editor shows for a call. That text comes from one function for both tools, told only
 * how many coordinates a position has.
 */
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import * as z from 'zod';
import { splitOnCommas } from '../instances/instanceIds';
import { objectSizeInfoType } from '../instances/objectSizes';
import {
  commonPutArguments,
  maxMagnitude,
  maxNewInstances,
  type PutArguments,
  readVector,
} from '../instances/put/PutRequest';
import { isAboutWholeObject, putInstances } from '../instances/put/putInstances';
import { surfaceArgument, surfaceArgumentWithoutUp } from '../instances/surfaces/surfaceOptions';
import { defineTool } from '../model/defineTool';
import { getSceneNameFromArgs, getScopeLabel } from '../model/scopeArguments';

const returns = `{ objectSizeInfo?: ${objectSizeInfoType} }`;
/**
 * Shared by both tools, since these two brushes mean the same in 2D and 3D. The brushes that place
 * instances differ and are listed in each enum.
 */
const otherBrushes =
  '"none" changes instances without moving them; "erase" deletes those with the ids, or else those of `object_name` within `brush_size` of the position. Without ids and position, both take all instances of `object_name` on the layer.';
const dropNote =
  'It uses the 3D editor, which must show the scene, and can take seconds. Pass {} for the defaults.';
/**
 * Bounds rows and columns separately, not their product. `describe` returns a new schema, so
 * adding a description for `row_count` leaves `column_count` without one.
 */
const gridCount = z.int().min(0).max(maxNewInstances).optional();

/**
 * Rotation is a single number here because 2D instances turn around one axis; the 3D tool takes a
 * string of three angles instead. Positions and sizes are strings in both.
 */
export const put2dInstances = defineTool({
  description:
    'Create, move, resize, rotate, hide or erase 2D instances. Positions are in pixels; Y grows downward. Example: {"scope": {"type": "scene", "scene_name": "Level"}, "object_name": "Coin", "layer_name": "", "brush_kind": "line", "brush_position": "100,200", "brush_end_position": "500,200", "new_instances_count": 5}',
  args: {
    ...commonPutArguments.shape,
    brush_kind: z.enum(['point', 'line', 'grid', 'random_in_circle', 'none', 'erase']).describe(otherBrushes),
    brush_position: z.string().optional().describe('"X,Y".'),
    brush_end_position: z.string().optional().describe('"X,Y": the last instance of a line or a grid.'),
    brush_position_anchor: z
      .enum(['origin', 'min_corner', 'center'])
      .optional()
      .describe(
        "The point of each instance that lands on the brush's position. By default its origin. For the others, objects without a size of their own (texts) need `instances_size`.",
      ),
    row_count: gridCount.describe('For "grid". With `column_count`, also the number of new instances.'),
    column_count: gridCount,
    instances_size: z.string().optional().describe('"width,height". By default, the size of the object.'),
    instances_rotation: z.number().optional().describe('Degrees, clockwise.'),
    instances_z_order: z
      .int()
      .min(-maxMagnitude)
      .max(maxMagnitude)
      .optional()
      .describe('Higher is in front. New instances have 0.'),
    instances_opacity: z.number().min(0).max(255).optional(),
    drop_to_surface: surfaceArgumentWithoutUp
      .optional()
      .describe(`Lets the bottom center of each instance fall onto the first surface below. ${dropNote}`),
  },
  returns,
  modifiesProject: true,
  // The 2 makes `describeCall` read positions as "X,Y".
  renderForEditor: ({ args }) => ({ text: describeCall(args, 2) }),
  launchFunction: (context) => putInstances(context, '2d'),
});

/**
 * Has no grid brush, and so no row or column counts, and no Z order or opacity. It adds the
 * "bottom_center" anchor, which puts the underside of an instance at the position given.
 */
export const put3dInstances = defineTool({
  description:
    'Create, move, resize, rotate, hide or erase 3D instances. X and Y lie along the ground; Z is the height. Example: {"scope": {"type": "scene", "scene_name": "Level"}, "object_name": "Crate", "layer_name": "", "brush_kind": "point", "brush_position": "100,200,0", "brush_position_anchor": "bottom_center", "instances_size": "64,64,64"}',
  args: {
    ...commonPutArguments.shape,
    brush_kind: z.enum(['point', 'line', 'random_in_sphere', 'none', 'erase']).describe(otherBrushes),
    brush_position: z
      .string()
      .optional()
      .describe('"X,Y,Z". With `drop_to_surface`, "X,Y" drops from above everything.'),
    brush_end_position: z.string().optional().describe('"X,Y,Z": the last instance of a line.'),
    brush_position_anchor: z
      .enum(['origin', 'min_corner', 'center', 'bottom_center'])
      .optional()
      .describe(
        "The point of each instance that lands on the brush's position. By default its origin. For the others, objects without a size of their own (texts) need `instances_size`.",
      ),
    instances_size: z
      .string()
      .optional()
      .describe('"width,height,depth": along X, Y and Z. By default, the size of the object.'),
    instances_rotation: z.string().optional().describe('"X,Y,Z": degrees around each axis.'),
    drop_to_surface: surfaceArgument
      .optional()
      .describe(`Lets the bottom center of each instance fall onto the first surface below. ${dropNote}`),
  },
  returns,
  modifiesProject: true,
  // Positions are read with three axes here, so that the height shows in the text too.
  renderForEditor: ({ args }) => ({ text: describeCall(args, 3) }),
  launchFunction: (context) => putInstances(context, '3d'),
});

/**
 * Texts go from the widest case to the narrowest: the whole object, then scopes that aren't
 * scenes, then a scene with a position.
 */
function describeCall(args: PutArguments, axisCount: number): MessageDescriptor {
  const existingInstanceCount = splitOnCommas(args.existing_instance_ids).length;
  // Without a count, giving ids means changing just those, and giving none means placing one. Two
  // ids and no count give 0 new and 2 existing; two ids with a count of 3 give 3 and 2. The texts
  // for erasing leave this number out.
  const newInstancesCount = args.new_instances_count ?? (existingInstanceCount > 0 ? 0 : 1);
  const isErasing = args.brush_kind === 'erase';
  // `||` rather than `??`, so that an empty layer name is shown as "base" too, and not as a blank.
  const layer = args.layer_name || 'base';
  const names = { object_name: args.object_name ?? '', existingInstanceCount, newInstancesCount };
  // Placeholder {0} is the layer in these texts, but the position in those built from `inScene`,
  // where the layer is {1}. Moving a text from one group to the other means renumbering it.
  const inScope = { ...names, 0: layer, scopeLabel: getScopeLabel(args.scope) };
  // Comes first because such a call has neither ids nor a position to report, whatever its scope.
  if (isAboutWholeObject(args))
    return isErasing
      ? msg('Erase every <0>{object_name}</0> instance (layer: {0}) in {scopeLabel}.', inScope)
      : msg('Change every <0>{object_name}</0> instance (layer: {0}) in {scopeLabel}.', inScope);
  // These texts name no position, only the layer and the scope. After this branch the scope is
  // known to be a scene, which the scene name below relies on.
  if (args.scope.type !== 'scene')
    return isErasing
      ? msg('Erase {existingInstanceCount} instance(s) in {scopeLabel}.', inScope)
      : msg(
          'Place {newInstancesCount} and move {existingInstanceCount} <0>{object_name}</0> instance(s) (layer: {0}) in {scopeLabel}.',
          inScope,
        );

  // Falls back to "scene center" when `readVector` yields nothing. The coordinates are joined
  // again from the parsed numbers, so the spacing typed by the caller doesn't matter.
  const position = readVector(args.brush_position, axisCount)?.join(', ') ?? t('scene center');
  const inScene = { ...names, 0: position, 1: layer, scene_name: getSceneNameFromArgs(args) };
  if (isErasing) return msg('Erase {existingInstanceCount} instance(s) in scene {scene_name}.', inScene);
  if (existingInstanceCount === 0)
    return msg(
      'Place {newInstancesCount} <0>{object_name}</0> instance(s) at {0} (layer: {1}) in scene {scene_name}.',
      inScene,
    );
  // Ids are present from here on. Without an explicit count the default above is 0, which leads to
  // the plain "Move" text.
  return newInstancesCount === 0
    ? msg(
        'Move {existingInstanceCount} <0>{object_name}</0> instance(s) to {0} (layer: {1}) in scene {scene_name}.',
        inScene,
      )
    : msg(
        'Place {newInstancesCount} and move {existingInstanceCount} <0>{object_name}</0> instance(s) to {0} (layer: {1}) in scene {scene_name}.',
        inScene,
      );
}
