/*
 * Computes where instances come to rest when they fall straight down onto the surfaces of the
 * edited scope. Each instance first becomes a fall: the bottom center of its box, the offset from
 * there to its origin, and a ray. The scope is then opened in the in-game editor, the rays are
 * cast, and the hits are turned back into origins. Falls, hits and positions share the same
 * indexes. Unknown boxes are refused before the editor is opened.
 */
import { refuse } from '../../model/results';
import { add, getOriginOffsetFromBoxPoint, round, type Vector } from '../boxes';
import { shortenUuid } from '../instanceIds';
import type { ObjectSizeInfo } from '../objectSizes';
import {
  makeSurfaceRay,
  raycastInBatches,
  type SurfaceMode,
  type SurfaceSearch,
  showScopeInInGameEditor,
} from './raycasts';

interface Drop {
  mode: SurfaceMode;
  /** Their positions are those of their bottom centers if the brush has placed them, else of their origins. */
  instances: readonly { uuid: string; position: Vector; size: Vector | null }[];
  /**
   * Needed to find the origin within the box, which the falls are converted from and to.
   */
  objectSizeInfo: ObjectSizeInfo | null;
  areInstancesPlacedByBrush: boolean;
  isFromAboveEverything: boolean;
}

/**
 * Rays are 2,000,000 long by default, so one that starts here reaches as far below zero as it
 * started above.
 */
const aboveEverything = 1_000_000;
const maxDetails = 20;

/** Returns where the origins of the instances end up. It changes nothing, so a failure leaves nothing to undo. */
export async function dropInstancesOntoSurfaces(
  search: SurfaceSearch,
  { mode, instances, objectSizeInfo, areInstancesPlacedByBrush: isBrushed, isFromAboveEverything }: Drop,
): Promise<{ positions: Vector[]; message: string }> {
  const { up } = search.options;
  // Fractions of the box on each axis. With "-y" up, Y grows downwards, so the bottom is at 1 on
  // Y; with "z" up it is at 0 on Z.
  const bottomCenter = up === 'z' ? [0.5, 0.5, 0] : [0.5, 1, 0.5];
  const falls = instances.map(({ uuid, position, size }) => {
    // Leads from the bottom center to the origin. For a 100 by 50 box with its origin at the
    // top-left, it is (-50, -50): an instance at (10, 20) has its bottom center at (60, 70).
    const offset = size && getOriginOffsetFromBoxPoint(bottomCenter, size, objectSizeInfo);
    if (!size || !offset)
      refuse(
        '`drop_to_surface` needs the box of the instances, which is unknown. Give them a size with `instances_size`. Nothing was changed.',
      );
    const point = isBrushed ? position : add(position, offset, -1);
    // Decides which surfaces count. An instance that already exists in 2D starts at the top of its
    // box, so a surface that it overlaps is found. In 3D it starts above everything. Brushed
    // instances start at the brush point, unless they are to fall from above everything in 3D.
    let start = point;
    if (mode === '2d' && !isBrushed) start = add(point, [0, size[1]!], -1);
    else if (mode === '3d' && (!isBrushed || isFromAboveEverything))
      start = up === 'z' ? point.with(2, aboveEverything) : point.with(1, -aboveEverything);
    return { uuid, position, offset, point, ray: makeSurfaceRay(start, up) };
  });

  const opened = await showScopeInInGameEditor(search);
  // All the falling instances are excluded, so none lands on itself or on another one of the
  // group.
  const hits = await raycastInBatches(
    search,
    mode,
    falls.map(({ ray }) => ray),
    falls.map(({ uuid }) => uuid),
  );

  const positions = falls.map(({ position, point, offset }, index) => {
    const hit = hits[index];
    // `slice` keeps as many coordinates as the position had, so a 2D position doesn't gain a Z.
    if (hit) return add([hit.x, hit.y, hit.z].slice(0, point.length), offset).map(round);
    return isBrushed ? add(point, offset) : position;
  });
  // The message lists 20 instances at most: 25 give 20 details and "and 5 more". The returned
  // positions are not cut.
  const details = falls.slice(0, maxDetails).map(({ uuid }, index) => {
    const hit = hits[index];
    if (!hit)
      return `${shortenUuid(uuid)}: no surface found below, ${isBrushed ? 'left at the brush position' : 'not moved'}${isBrushed && isFromAboveEverything ? ' with its bottom at Z=0' : ''}`;
    const instance = hit.instanceUuid ? ` (instance ${shortenUuid(hit.instanceUuid)})` : '';
    return `${shortenUuid(uuid)} rests on "${hit.objectName}"${instance} at ${up === 'z' ? `Z=${round(hit.z)}` : `Y=${round(hit.y)}`}`;
  });
  if (falls.length > maxDetails) details.push(`and ${falls.length - maxDetails} more`);
  return {
    positions,
    message: `${opened} Dropped onto surfaces (${hits.filter(Boolean).length} of ${falls.length} found one): ${details.join('; ')}.`,
  };
}
