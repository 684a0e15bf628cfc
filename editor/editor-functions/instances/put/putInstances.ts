/** What `put_2d_instances` and `put_3d_instances` do. A placement is planned as plain data, then made in one edit. */
import type { InitialInstance } from '@core/library';
import { untilAborted } from '@foundation/async/untilAborted';
import type { EditorFunctionContext, EditorFunctionResult } from '../../model/EditorFunction';
import { editAsTool } from '../../model/editorChanges';
import { quoteNames, refuse, unchangedCall } from '../../model/results';
import { findObjectInScope } from '../../objects/findObjects';
import { asInstancesScope } from '../../scopes/instancesScope';
import { resolveWritableScope } from '../../scopes/resolveScope';
import { formatBox, formatPoint, getBox } from '../boxes';
import { getObjectNames, selectInstances, shortenUuid, splitOnCommas } from '../instanceIds';
import { getObjectSizeInfo, isModelWithoutResource } from '../objectSizes';
import { addObjectSizeInfo } from '../sizeHints';
import { dropInstancesOntoSurfaces } from '../surfaces/dropInstancesOntoSurfaces';
import type { SurfaceMode } from '../surfaces/raycasts';
import { parseSurfaceOptions } from '../surfaces/surfaceOptions';
import { eraseInstances } from './eraseInstances';
import {
  countInstances,
  describeLayer,
  describeMissingIds,
  findObjectInstancesOnLayer,
  getPosition,
  listIds,
  type PutArguments,
  type PutRequest,
  resolveLayerName,
} from './PutRequest';
import { getReportedPosition, type Placement, type PlannedInstance, planPlacement } from './planPlacement';

type Context = EditorFunctionContext<PutArguments>;

/** The call is about all instances that the object has on the layer. */
export const isAboutWholeObject = (args: PutArguments): boolean =>
  !!args.object_name &&
  (args.brush_kind === 'none' || args.brush_kind === 'erase') &&
  splitOnCommas(args.existing_instance_ids).length === 0 &&
  !args.brush_position &&
  !args.new_instances_count;

/**
 * Resolves the arguments into one request that the planning, the erasing and the messages share,
 * so they agree on the brush, the layer and the ids.
 */
async function readRequest({ project, args }: Context, mode: SurfaceMode): Promise<PutRequest> {
  const scope = asInstancesScope(resolveWritableScope(project, args.scope));
  const ids = splitOnCommas(args.existing_instance_ids);
  // In 3D the object can be left out: if the instances with the given ids are all of one object,
  // it is taken as the object of the call. With several objects it stays unknown, and so does
  // their common box.
  const selectedNames =
    mode === '3d' ? getObjectNames(selectInstances(scope.initialInstances.instances, ids).selected) : [];
  const objectName = args.object_name || (selectedNames.length === 1 ? selectedNames[0] : undefined);
  const object = objectName ? findObjectInScope(scope, objectName) : null;
  const sizeInfo = object && (await getObjectSizeInfo(object, project));
  const layerName = resolveLayerName(scope, args.layer_name);
  // The "none" brush with ids and a position is taken as a wish to move, so it acts as "point".
  // Without ids it stays "none".
  const brush =
    args.brush_kind === 'none' && args.brush_position && ids.length > 0 ? 'point' : args.brush_kind;
  // In 2D, up is fixed to -y because Y grows downwards. It is spread last so that it overrides an
  // up given by the caller.
  const dropArgument = args.drop_to_surface && {
    ...args.drop_to_surface,
    ...(mode === '2d' && { up: '-y' as const }),
  };
  if (dropArgument && brush === 'erase') refuse('`drop_to_surface` can not be used with the "erase" brush.');
  // For a call about the whole object, the ids become those of its instances on the layer. Later
  // steps then need no special case for it.
  return {
    mode,
    args,
    scope,
    brush,
    layerName,
    ids:
      object && isAboutWholeObject(args)
        ? findObjectInstancesOnLayer(scope, object.getName(), layerName)
        : ids,
    object,
    sizeInfo,
    drop: dropArgument ? parseSurfaceOptions(scope, 'drop_to_surface', dropArgument) : null,
  };
}

/**
 * Reads the request, settles the case of an object without instances, then either erases or
 * places. Size information is added to the result of both when the object is known.
 */
export async function putInstances(context: Context, mode: SurfaceMode): Promise<EditorFunctionResult> {
  const request = await untilAborted(readRequest(context, mode), context.signal);
  const { args, brush, object, sizeInfo } = request;
  const objectName = object?.getName() ?? '';
  // The ids were filled in from the layer by readRequest, so an empty list here means that the
  // object has none there.
  if (object && isAboutWholeObject(args) && request.ids.length === 0) {
    const absence = `"${objectName}" has no instance in ${request.scope.label}`;
    // Nothing left to erase is what the caller wanted, so this succeeds without marking the
    // project as modified. Changing values of absent instances is refused instead.
    if (brush === 'erase')
      return { success: true, message: `${absence}: nothing to erase.`, meta: { didModifyProject: false } };
    refuse(
      `${absence}, so nothing was changed. To create instances, use the "point" brush with \`brush_position\`.`,
    );
  }
  const result =
    brush === 'erase' ? { success: true, message: eraseInstances(request) } : await place(context, request);
  return sizeInfo ? addObjectSizeInfo(result, { [objectName]: sizeInfo }) : result;
}

/**
 * Plans, drops, checks again, describes, then applies. The changes must be described before they
 * are applied, because the messages compare the request with the current values of the instances;
 * afterwards nothing would seem to differ.
 */
async function place(context: Context, request: PutRequest): Promise<EditorFunctionResult> {
  const { scope, mode, drop, brush } = request;
  const placement = await untilAborted(planPlacement(request), context.signal);
  const { instances, values } = placement;
  // Without a drop this is null, and the planned positions stand.
  const dropped =
    drop &&
    (await untilAborted(
      dropInstancesOntoSurfaces(
        { ...context, scope, options: drop },
        {
          mode,
          instances,
          objectSizeInfo: request.sizeInfo,
          areInstancesPlacedByBrush: brush !== 'none',
          isFromAboveEverything: placement.isFromAboveEverything,
        },
      ),
      context.signal,
    ));
  // Replaces planned positions with the landing places, matched by index. From here on, the move
  // test, the messages and the edit see the dropped positions.
  for (const [index, position] of dropped?.positions.entries() ?? []) instances[index]!.position = position;
  // Has to come after the last await and before the edit: nothing can interrupt the steps that
  // follow, so what is checked here still holds when the edit is made.
  checkNothingWasDeletedOrMoved(request, placement);

  const changes = [...describeCreation(request, placement), ...describeChanges(request, placement)];
  const notes = [...describeMissingIds(placement.missingIds), ...(dropped ? [dropped.message] : [])];
  // A new instance always yields a message, so an empty list means that no instance would be
  // created or changed, and no edit is made.
  if (changes.length > 0) {
    const hints = getObjectHints(request, placement);
    applyPlacement(request, placement);
    return { success: true, message: [...changes, ...notes, ...hints].join(' ') };
  }
  const matched = `Matched ${countInstances(instances.length, 'existing ')}`;
  const howToMove =
    ' To move instances, use the "point" brush with `brush_position` (the "none" brush never changes position).';
  // Tells apart a call that asked for nothing from one whose values were already in place. The
  // advice on moving is added just for the "none" brush without a drop, since that combination
  // leaves positions alone.
  const reason =
    values.length === 0 && brush === 'none' && !drop
      ? `${matched} but no change was requested — provide a value to modify, or use the "point" brush with \`brush_position\` to move.`
      : `${matched} but the requested values are identical to their current ones, so nothing changed.${brush === 'none' && !drop ? howToMove : ''}`;
  return unchangedCall(context.toolsVersion, [reason, ...notes].join(' '));
}

/** The user goes on working while files load and surfaces are searched. */
function checkNothingWasDeletedOrMoved(
  { scope, object, layerName, mode }: PutRequest,
  { instances }: Placement,
): void {
  // Missing objects and instances still to create are null here and are skipped by the test below.
  const used = [scope.initialInstances, object, ...instances.map(({ existing }) => existing)];
  const isAnyDeleted =
    used.some((item) => item && !item.isAlive) || !scope.layersContainer.hasLayerNamed(layerName);
  // Compares with the position recorded when planning. An instance to create has no earlier
  // position and is never elsewhere.
  const isElsewhere = ({ existing, start }: PlannedInstance) =>
    existing && getPosition(existing, mode).some((value, axis) => value !== start?.[axis]);
  // Deletion is tested first, so no position is read from a deleted instance. An instance that the
  // user moved matters only if this call would move it too; otherwise the user's new position is
  // kept.
  if (isAnyDeleted || instances.some((planned) => isMoved(planned) && isElsewhere(planned)))
    refuse(
      `The user changed ${scope.label} during the call. Nothing was changed. Check it with \`describe_instances\`, then retry.`,
    );
}

function applyPlacement({ scope, object, layerName }: PutRequest, { instances, values }: Placement): void {
  // Gives the reserved uuid to the real instance, so that the ids already written into the message
  // lead to it.
  const create = (uuid: string): InitialInstance => {
    const instance = scope.initialInstances.insertNewInitialInstance();
    instance.persistentUuid = uuid;
    instance.setObjectName(object?.getName() ?? '');
    return instance;
  };
  // Filled while the edit runs and handed over as the same array, so it must not be replaced by a
  // copy made beforehand.
  const changed: InitialInstance[] = [];
  const apply = () => {
    for (const planned of instances) {
      const instance = planned.existing ?? create(planned.uuid);
      // A 2D position has two numbers, so z falls back to the one that the instance already has.
      const [x = 0, y = 0, z = instance.getZ()] = planned.position;
      instance.setLayer(layerName);
      // Coordinates are written just for instances that move. The layer and the requested values
      // are set on the others too.
      if (isMoved(planned)) {
        instance.setX(x);
        instance.setY(y);
        instance.setZ(z);
      }
      for (const value of values) value.setOn(instance);
      changed.push(instance);
    }
  };
  editAsTool({ kind: 'instances', place: scope, instances: scope.initialInstances }, apply, { changed });
}

/**
 * A new instance has no start and counts as moved, so it gets its coordinates. An existing one
 * from [10, 20] to [10, 20] does not. The axes compared are those of the start.
 */
const isMoved = ({ start, position }: PlannedInstance): boolean =>
  !start || start.some((value, axis) => value !== position[axis]);

function describeCreation(request: PutRequest, placement: Placement): string[] {
  const { args, brush, drop, layerName, sizeInfo } = request;
  const { anchor, values, brushPosition } = placement;
  const created = placement.instances.filter(({ existing }) => !existing);
  if (created.length === 0) return [];
  // One position stands for the whole stroke: the origin at its start, not the place of every
  // instance.
  const position = getReportedPosition(request, placement);
  // The box is given for the "point" brush without a drop, because then the new instances share
  // one position and one size. With other brushes they are spread out, and a drop changes the
  // position.
  const size = brush === 'point' && !drop ? created[0]?.size : null;
  const box = size && getBox(position, size, sizeInfo);
  const details = [
    ...values.map((value) => value.detail),
    ...(anchor === 'origin' ? [] : [`anchored by their ${anchor} on ${formatPoint(brushPosition)}`]),
    ...(box ? [`origin at this position, each occupies ${formatBox(box)}`] : []),
  ];
  const ids = listIds(created.map(({ uuid }) => shortenUuid(uuid)));
  return [
    `Created ${countInstances(created.length, 'new ')} of object "${args.object_name}" (${ids}) using ${brush} brush at ${formatPoint(position)} on ${describeLayer(layerName)}${details.length > 0 ? ` (${details.join(', ')})` : ''}.`,
  ];
}

/** Counts the existing instances whose values really differ. */
function describeChanges(
  { mode, brush, layerName, sizeInfo }: PutRequest,
  { instances, values }: Placement,
): string[] {
  // One instance can count in several sentences, for example when it changes layer and is also
  // resized.
  const planned = instances.filter(({ existing }) => existing);
  const existing = planned.flatMap((each) => each.existing ?? []);
  const ofObjects = `of ${quoteNames(getObjectNames(existing))}`;
  // Leaves out the sentence when no instance is concerned, so a fully unchanged call ends up with
  // an empty list.
  const report = (changed: unknown[], describe: (instances: string) => string) =>
    changed.length > 0 ? [describe(`${countInstances(changed.length)} ${ofObjects}`)] : [];
  // Position and box are told for a single 3D instance only, as several would each need their own.
  const single = mode === '3d' && planned.length === 1 ? planned[0] : null;
  const box = single?.size && getBox(single.position, single.size, sizeInfo);
  const where = box ? ` (origin at ${formatPoint(single.position)}, it occupies ${formatBox(box)})` : '';
  return [
    ...report(
      existing.filter(({ layer }) => layer !== layerName),
      (each) => `Moved ${each} to ${describeLayer(layerName)}.`,
    ),
    ...report(planned.filter(isMoved), (each) => `Repositioned ${each} using ${brush} brush${where}.`),
    ...values.flatMap((value) =>
      report(
        existing.filter((instance) => !value.isSetOn(instance)),
        value.describeChange,
      ),
    ),
  ];
}

/**
 * Advice that goes with a successful change; it does not affect the edit.
 */
function getObjectHints({ mode, object, sizeInfo }: PutRequest, { instances }: Placement): string[] {
  if (!object) return [];
  // A known depth marks the object as 3D, although the call places it with two coordinates.
  if (mode === '2d' && sizeInfo?.depth != null)
    return [
      `"${object.getName()}" is a 3D object: new instances are created at z = 0 (use \`put_3d_instances\` to set their z and depth).`,
    ];
  // Skipped if nothing was created or moved, such as when just the opacity changed.
  return mode === '3d' && isModelWithoutResource(object) && instances.some(isMoved)
    ? [
        `"${object.getName()}" has no 3D model yet: it shows as a box and its size is unknown. Set its \`modelResourceName\` property.`,
      ]
    : [];
}
