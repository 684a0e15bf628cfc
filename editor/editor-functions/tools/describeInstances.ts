/*
 * Lists the instances placed in a scene, an external layout or a custom object as plain JSON.
 * Instances are collected layer by layer, filtered by object name, then completed with sizes from
 * one map shared by the whole call. When surfaces are asked for, the instances that have a box go
 * through a single search, whose answers are merged back by index. The size map also leaves with
 * the result, because the reported positions are those of origins that only the size information
 * locates.
 */
import type { InitialInstance } from '@core/library';
import { getInstancesInLayer } from '@editor/project/objects/instances';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { asVector, getBox } from '../instances/boxes';
import { getInstanceId, getObjectNames, splitOnCommas } from '../instances/instanceIds';
import { getObjectSizeInfo, type ObjectSizeInfo, objectSizeInfoType } from '../instances/objectSizes';
import { getPosition } from '../instances/put/PutRequest';
import { getInstanceRawJson } from '../instances/rawJson/InstanceRawJson';
import { addObjectSizeInfo } from '../instances/sizeHints';
import { findSurfacesBeneath, type InstanceWithBox } from '../instances/surfaces/findSurfacesBeneath';
import { parseSurfaceOptions, surfaceArgument } from '../instances/surfaces/surfaceOptions';
import { defineTool } from '../model/defineTool';
import { getScopeLabel } from '../model/scopeArguments';
import { findObjectInScope } from '../objects/findObjects';
import {
  asInstancesScope,
  getLayerNames,
  type InstancesScope,
  instancesScopeArgument,
} from '../scopes/instancesScope';
import { resolveScope } from '../scopes/resolveScope';

const originNote =
  "x, y and z are those of each instance's origin, which `objectSizeInfo` locates from the minimum corner of a box of the default size. Y grows downward, Z upward.";

export const describeInstances = defineTool({
  description:
    'List the instances that are placed in a scene, an external layout or a custom object variant, with their ids, positions and sizes.',
  args: {
    scope: instancesScopeArgument,
    filter_by_object_name: z.string().optional().describe('Comma-separated names of objects.'),
    include_raw_json: z
      .boolean()
      .optional()
      .describe('Adds the `rawJson` that `change_instances_raw_json` takes.'),
    surface_beneath: surfaceArgument
      .extend({
        grid: z
          .int()
          .min(2)
          .max(32)
          .optional()
          .describe("Also samples the heights over each instance's own box, with this many points per side."),
      })
      .optional()
      .describe(
        'Adds the surface under each instance, and the gap to it. It uses the 3D editor, which must show the scene, and can take seconds. Pass {} for the defaults.',
      ),
  },
  returns: `{ instances: Array<{ id: string; name: string; layer: string; x: number; y: number; z?: number; angle: number; zOrder: number; width: number | null; height: number | null; depth: number | null; rawJson?: any; surfaceBeneath?: { y?: number; z?: number; objectName: string; id: string; gap: number } | null; surfaceGrid?: any }>; objectSizeInfo: ${objectSizeInfoType} }`,
  modifiesProject: false,
  // Only a scene gets a link. For the other scopes the label is plain text.
  renderForEditor({ args: { scope }, editorCallbacks }) {
    if (scope.type !== 'scene') return { text: msg('Read instances in {0}.', { 0: getScopeLabel(scope) }) };
    const { scene_name } = scope;
    const tabs = { openEventsEditor: true, openSceneEditor: true, focusWhenOpened: 'scene' } as const;
    return {
      text: msg('Read instances in scene <0>{scene_name}</0>.', { scene_name }),
      links: { 0: () => editorCallbacks.onOpenLayout(scene_name, tabs) },
    };
  },
  async launchFunction({ project, args, ...environment }) {
    const scope = asInstancesScope(resolveScope(project, args.scope));
    // Stays undefined when no surface is requested, and this alone turns off both the boxes and
    // the search further down.
    const options =
      args.surface_beneath && parseSurfaceOptions(scope, 'surface_beneath', args.surface_beneath);
    // Lower case on both sides makes the match case-insensitive, so "HERO" finds "Hero". An empty
    // set means no filter rather than no match.
    const filter = new Set(splitOnCommas(args.filter_by_object_name?.toLowerCase()));
    const matching = getLayerNames(scope)
      .flatMap((layer) => getInstancesInLayer(scope.initialInstances, layer))
      .filter(({ objectName }) => filter.size === 0 || filter.has(objectName.toLowerCase()));
    const sizes = await loadSizes(scope, matching);

    const entries = matching
      .filter((instance) => instance.isAlive)
      .map((instance) => {
        // Two kinds of absence are kept apart here. An undefined entry means the object doesn't
        // exist and gives zeros, while a null entry means its size is unknown and gives null
        // dimensions. Using `??` would merge the two.
        const info = sizes.get(instance.objectName);
        const json = getSimplifiedInstance(instance, info === undefined ? noSize : info);
        return {
          json: { ...json, ...(args.include_raw_json && { rawJson: getInstanceRawJson(instance) }) },
          withBox: options && info && getInstanceWithBox(instance, json, info),
        };
      });
    // Instances without a box drop out here, so an index in this list differs from one in
    // `entries`. The search receives the boxes in this same order.
    const boxed = entries.flatMap(({ json, withBox }) => (withBox ? { json, withBox } : []));
    const found =
      options && boxed.length > 0
        ? await findSurfacesBeneath(
            { ...environment, scope, options },
            boxed.map(({ withBox }) => withBox),
            args.surface_beneath?.grid ?? 0,
          )
        : null;
    // The objects in `boxed` are the very ones in `entries`, so assigning to them changes the
    // final result. Instances without a box keep no surface field at all.
    for (const [index, { json }] of boxed.entries()) Object.assign(json, found?.surfaces[index]);

    // The filter is echoed in its normalized form: "Hero,enemy" comes back as "enemy,hero".
    const result = {
      success: true,
      ...(found && { message: found.message }),
      instances: entries.map(({ json }) => json),
      ...describePlace(scope),
      ...(filter.size > 0 && { instancesOnlyForObjectsNamed: [...filter].sort().join(',') }),
    };
    return addObjectSizeInfo(result, Object.fromEntries(sizes));
  },
});

type Size = Pick<ObjectSizeInfo, 'width' | 'height' | 'depth'>;

/** The size of instances whose object doesn't exist. */
const noSize: Size = { width: 0, height: 0, depth: 0 };

/**
 * Loads the sizes in parallel, keyed by object name. A name with no object in scope is dropped by
 * the `?? []`, which is why looking it up later yields undefined.
 */
async function loadSizes(scope: InstancesScope, instances: InitialInstance[]) {
  const objects = getObjectNames(instances).flatMap((name) => findObjectInScope(scope, name) ?? []);
  return new Map(
    await Promise.all(
      objects.map(
        async (object) => [object.getName(), await getObjectSizeInfo(object, scope.project)] as const,
      ),
    ),
  );
}

/**
 * Merges the saved fields of an instance with its effective size: the custom size if it has one,
 * else the default of its object, else null. With a 32 by 48 object and no custom size, it reports
 * width 32 and height 48. The explicit fields come after the spread so that they win over the
 * saved ones.
 */
export function getSimplifiedInstance(instance: InitialInstance, size: Size | null) {
  const {
    persistentUuid: _uuid,
    numberProperties: _numbers,
    stringProperties: _strings,
    ...record
  } = instance.save();
  // `??` keeps a depth of 0, so only a null depth counts as flat. In that case `z` becomes
  // undefined, which hides the saved value and disappears from the JSON.
  const depth = instance.hasCustomDepth() ? instance.getCustomDepth() : (size?.depth ?? null);
  return {
    id: getInstanceId(instance),
    ...record,
    z: depth === null ? undefined : instance.getZ(),
    width: instance.hasCustomSize() ? instance.getCustomWidth() : (size?.width ?? null),
    height: instance.hasCustomSize() ? instance.getCustomHeight() : (size?.height ?? null),
    depth,
  };
}

/**
 * Builds the input of the surface search from the sizes already computed for the JSON, so that
 * custom sizes count. Returns null when no vector or box can be made, and the caller then leaves
 * the instance out of the search.
 */
function getInstanceWithBox(
  instance: InitialInstance,
  { width, height, depth }: Size,
  info: ObjectSizeInfo,
): InstanceWithBox | null {
  // An object whose origin has no Z is handled in 2D, with a vector of two numbers instead of
  // three.
  const mode = info.originZ === null ? '2d' : '3d';
  const size = asVector(mode === '2d' ? [width, height] : [width, height, depth]);
  const box = size && getBox(getPosition(instance, mode), size, info);
  return box && { uuid: instance.getPersistentUuid(), objectName: instance.objectName, mode, box };
}

/**
 * Both a scene and an external layout have a `layout`; the external layout's name is undefined for
 * a plain scene. Without a layout, positions are relative to the custom object.
 */
const describePlace = ({ layout, externalLayout, label }: InstancesScope) =>
  layout
    ? {
        instancesForSceneNamed: layout.getName(),
        instancesForExternalLayoutNamed: externalLayout?.getName(),
        positionSemantics: `In pixels of the scene: ${originNote}`,
      }
    : {
        instancesForScopeLabel: label,
        positionSemantics: `In pixels from the origin of the custom object, before it is scaled or rotated: ${originNote}`,
      };
