/** Checks a placement and works out where each instance goes, without changing anything. */
import type { InitialInstance } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { refuse } from '../../model/results';
import { add, asVector, getOriginOffsetFromBoxPoint, type Vector } from '../boxes';
import { isModelWithoutResource, isObjectSizeMeasurable } from '../objectSizes';
import { layOut, type Stroke } from './brushes';
import {
  type Anchor,
  countAxes,
  getPosition,
  idsAdvice,
  maxNewInstances,
  type PutRequest,
  readVector,
  selectExistingInstances,
} from './PutRequest';
import { type RequestedValue, readRequestedSize, readRequestedValues } from './requestedValues';

/**
 * Plain data until applyPlacement, so a refusal leaves the project as it was.
 */
export interface PlannedInstance {
  /** Null for one to create. */
  existing: InitialInstance | null;
  /** Where the existing one was. */
  start: Vector | null;
  /**
   * A new instance has its uuid here already; applyPlacement puts the same one on the real
   * instance, so the ids in the message match.
   */
  uuid: string;
  /**
   * Where the origin goes. Dropping onto surfaces overwrites this after planning, before anything
   * is compared or applied.
   */
  position: Vector;
  /**
   * Null when the box is unknown, in which case no box can be described.
   */
  size: Vector | null;
}

/**
 * The order of the instances matters: the points of the brush and the positions found by dropping
 * are matched to them by index.
 */
export interface Placement {
  /** The existing ones first. */
  instances: PlannedInstance[];
  values: RequestedValue[];
  missingIds: string[];
  /**
   * The start of the stroke before any anchor offset; empty when the "none" brush got no position.
   */
  brushPosition: Vector;
  /**
   * The anchor to apply to the points, which is the origin when dropping, even if bottom_center
   * was asked for.
   */
  anchor: Anchor;
  isFromAboveEverything: boolean;
}

/**
 * Shares of the box along X, Y and Z. The bottom is the low end of Z, so bottom_center differs
 * from center on that axis alone.
 */
const anchorFractions = { min_corner: [0, 0, 0], center: [0.5, 0.5, 0.5], bottom_center: [0.5, 0.5, 0] };

/**
 * What to add to a brush point to get the origin. The origin anchor needs no box and adds nothing;
 * for the others, null means that the size is unknown.
 */
const getAnchorOffset = ({ sizeInfo }: PutRequest, anchor: Anchor, size: Vector | null): Vector | null =>
  anchor === 'origin' ? [] : size && getOriginOffsetFromBoxPoint(anchorFractions[anchor], size, sizeInfo);

/** The size that it will have; for null, that of a new instance. */
function getInstanceSize(request: PutRequest, instance: InitialInstance | null): Vector | null {
  // A requested size wins over the instance's own custom size, which wins over the size of the
  // object. Width and height share one custom flag while depth has its own, so an instance can
  // have a custom width and the depth of its object. The cut to the axes of the mode keeps an
  // unknown depth from mattering in 2D.
  const { sizeInfo: info, mode } = request;
  const own = [
    instance?.hasCustomSize() ? instance.getCustomWidth() : info?.width,
    instance?.hasCustomSize() ? instance.getCustomHeight() : info?.height,
    instance?.hasCustomDepth() ? instance.getCustomDepth() : info?.depth,
  ];
  return readRequestedSize(request) ?? asVector(own.slice(0, countAxes(mode)));
}

/**
 * Gives the reason to append to a refusal, or no text when there is no object or its size can be
 * measured.
 */
async function findModelProblem({ object, scope }: PutRequest): Promise<string> {
  if (!object || (await isObjectSizeMeasurable(object, scope.project))) return '';
  return isModelWithoutResource(object)
    ? ' (it has no 3D model: set its `modelResourceName` property first)'
    : ' (its 3D model could not be read)';
}

/**
 * Refuses an anchor that cannot be computed, before any point is laid out. The box is checked for
 * a new instance; an existing one whose own size is unknown is later placed by its origin.
 */
async function resolveBrushPositionAnchor(request: PutRequest): Promise<Anchor> {
  const { mode, args, drop, object } = request;
  const anchor = args.brush_position_anchor ?? 'origin';
  const allowedWhenDropping = mode === '2d' ? ['origin'] : ['origin', 'bottom_center'];
  if (drop && !allowedWhenDropping.includes(anchor))
    refuse(
      `\`brush_position_anchor\` must be one of: ${allowedWhenDropping.join(', ')} (got "${anchor}"). With \`drop_to_surface\`, the brush places the bottom center of the instances.`,
    );
  if (anchor === 'origin') return anchor;
  const problem = await findModelProblem(request);
  if (problem || !getAnchorOffset(request, anchor, getInstanceSize(request, null)))
    refuse(
      `\`brush_position_anchor: "${anchor}"\` needs the box of ${object ? `"${object.getName()}"` : 'the object'}, which is unknown${problem}. Give the instances a size with \`instances_size\`, or place them by their \`origin\` (the default anchor).`,
    );
  // Dropping itself puts the bottom center on the surface, so an anchor offset here would shift
  // the instances a second time.
  return drop ? 'origin' : anchor;
}

/**
 * Dropping needs a box to rest on the surface. A requested size is enough, even without an object.
 */
function checkCanDrop(request: PutRequest): void {
  if (getInstanceSize(request, null)) return;
  const unknownBox = '`drop_to_surface` needs the box of the instances, which is unknown';
  refuse(
    request.mode === '2d'
      ? `${unknownBox}${request.object ? '' : ' (pass `object_name`)'}. Give them a size with \`instances_size\`.`
      : `${unknownBox}${request.object ? '' : ' (they are not all of the same object)'}. Give them a size with \`instances_size\`, or drop the instances of each object in a separate call.`,
  );
}

/**
 * An explicit count wins. With ids and no count, nothing is created. With neither, rows times
 * columns decide: 3 rows and 4 columns give 12.
 */
function countNewInstances({ args, ids }: PutRequest): number {
  const { new_instances_count: count, row_count: rows = 0, column_count: columns = 0 } = args;
  if (count === 0 && ids.length === 0)
    refuse(
      'Nothing to do: `new_instances_count` is 0 and no `existing_instance_ids` were given. Pass `new_instances_count` greater than 0 to create instances, or `existing_instance_ids` (from `describe_instances`) to modify existing ones.',
    );
  // A count of 0 reaches this point only along with ids, as the check above refuses it otherwise.
  if (count || ids.length > 0) return count ?? 0;
  if (rows * columns > maxNewInstances)
    refuse(
      `\`row_count\` x \`column_count\` is ${rows * columns}: one call creates at most ${maxNewInstances} instances. For a large area, use one instance of a tiled sprite or a tile map.`,
    );
  // If either number is absent the product is 0, so a plain call creates one instance.
  return rows * columns || 1;
}

/**
 * Reads the stroke and refuses what the brush lacks. The refusal names the missing argument and
 * often another brush that would do, so that the caller can correct the call.
 */
function readStroke(
  { mode, args, brush }: PutRequest,
  newCount: number,
  isFromAboveEverything: boolean,
): Stroke {
  const read = (text: string | undefined) => {
    // When dropping from above everything, "120,80" is a complete position. It is read with two
    // axes and becomes [120, 80, 0], so the points keep three coordinates.
    const point = readVector(text, isFromAboveEverything ? 2 : countAxes(mode));
    return point && isFromAboveEverything ? [...point, 0] : point;
  };
  const [start, end] = [read(args.brush_position), read(args.brush_end_position)];
  const orUsePoint = 'Provide it, or use the "point" brush to place instances at a single position.';
  if ((brush === 'line' || brush === 'grid') && !end)
    refuse(`The "${brush}" brush requires brush_end_position (the end of the ${brush}). ${orUsePoint}`);
  // A radius of 0 is refused as well as an absent one.
  if (brush.startsWith('random') && !args.brush_size)
    refuse(
      `The "${brush}" brush requires a positive \`brush_size\` (the radius of the ${mode === '2d' ? 'circle' : 'sphere'}). ${orUsePoint}`,
    );
  if (brush === 'none' && newCount > 0)
    refuse(
      `The "none" brush only modifies existing instances and cannot create new ones. To create instances, use the "point" brush (or "line"/"${mode === '2d' ? 'grid' : 'random_in_sphere'}") with \`brush_position\`. To modify existing instances without moving them, use the "none" brush with \`existing_instance_ids\` (from \`describe_instances\`).`,
    );
  if (!start && brush !== 'none') {
    const form = `It is written as ${mode === '2d' ? '"X,Y"' : '"X,Y,Z"'}.`;
    refuse(
      newCount > 0
        ? `A valid \`brush_position\` is required to create ${newCount} new instance(s) (or pass \`existing_instance_ids\` from \`describe_instances\` if you meant to modify existing instances). ${form}`
        : `A valid \`brush_position\` is required for the "${brush}" brush (or use the "none" brush to modify existing instances without moving them). ${form}`,
    );
  }
  // An empty start gets this far only with the "none" brush, which lays out no points.
  return {
    start: start ?? [],
    end: end ?? [],
    radius: args.brush_size ?? 0,
    rowCount: args.row_count,
    columnCount: args.column_count,
  };
}

/** Messages name new instances before they are created. */
function reserveUuid(): string {
  // A temporary instance is made just for its uuid, then freed by hand, since nothing else owns
  // it.
  const instance = new vn.InitialInstance();
  const uuid = instance.getPersistentUuid();
  instance.delete();
  return uuid;
}

/**
 * The checks come first and the project is not touched, so any refusal here leaves nothing half
 * done. Dropping and the edit itself are left to place.
 */
export async function planPlacement(request: PutRequest): Promise<Placement> {
  const { mode, args, brush, drop, scope } = request;
  if (args.object_name && !request.object)
    refuse(
      `Object "${args.object_name}" not in ${scope.label}. Use only existing objects (create them first if needed).`,
    );
  const newCount = countNewInstances(request);
  const values = readRequestedValues(request);
  const anchor = await resolveBrushPositionAnchor(request);
  if (drop) checkCanDrop(request);
  // Dropping along Z with an X and Y but no Z means that the height is left to the surfaces.
  const isFromAboveEverything =
    drop?.up === 'z' && !!readVector(args.brush_position, 2) && !readVector(args.brush_position, 3);
  const stroke = readStroke(request, newCount, isFromAboveEverything);
  if (newCount > 0 && !args.object_name)
    refuse(
      `Cannot create ${newCount} new instance(s) without \`object_name\`. Nothing was changed. Pass \`object_name\` (an existing object of the scene), or only \`existing_instance_ids\` (with \`new_instances_count\` set to 0) to modify existing instances.`,
    );
  // Selected after the last await of this method, so the start positions below are those of the
  // same moment. place compares them again before the edit.
  const { selected, missingIds } = selectExistingInstances(request);
  // Some missing ids are tolerated and reported later; the call is refused when nothing remains to
  // place.
  if (selected.length + newCount === 0)
    refuse(
      `None of the specified instance ids were found: ${missingIds.join(', ')}. Nothing was changed. ${idsAdvice}`,
    );

  // Existing instances take the first points. On a line from 0 to 100, two existing and three new
  // ones put the existing at 0 and 25, the new at 50, 75 and 100.
  const all = [...selected, ...mapFor(0, newCount, () => null)];
  const points = brush === 'none' || brush === 'erase' ? null : layOut(brush, stroke, all.length);
  const instances = all.map((existing, index): PlannedInstance => {
    const size = getInstanceSize(request, existing);
    const start = existing && getPosition(existing, mode);
    // Without points the brush is "none", which cannot create, so an existing instance with a
    // start is there. Keeping that start as the position is what makes it count as not moved.
    const position = points ? add(points[index]!, getAnchorOffset(request, anchor, size) ?? []) : start!;
    return { existing, start, uuid: existing?.getPersistentUuid() ?? reserveUuid(), position, size };
  });
  return { instances, values, missingIds, brushPosition: stroke.start, anchor, isFromAboveEverything };
}

/** Where the origin of a new instance at the start of the stroke is. */
export const getReportedPosition = (request: PutRequest, { brushPosition, anchor }: Placement): Vector =>
  add(brushPosition, getAnchorOffset(request, anchor, getInstanceSize(request, null)) ?? []);
