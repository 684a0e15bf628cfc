/*
 * Finds the surface below each instance and, on request, samples the surfaces over its box with a
 * grid of rays. `makeProbe` lays out the rays of an instance in a fixed order,
 * `findSurfacesBeneath` casts those of all probes together and deals the hits back by count, and
 * the describing functions read them by position. The order of rays is therefore what ties these
 * together: changing it in one place means changing it in the others.
 */
import type { RaycastHit } from '@core/tables/raycasts';
import { mapFor } from '@editor/project/mapFor';
import { type Box, round } from '../boxes';
import { shortenUuid } from '../instanceIds';
import {
  makeSurfaceRay,
  raycastInBatches,
  type SurfaceMode,
  type SurfaceRay,
  type SurfaceSearch,
  showScopeInInGameEditor,
} from './raycasts';
import type { Up } from './surfaceOptions';

export interface InstanceWithBox {
  uuid: string;
  objectName: string;
  mode: SurfaceMode;
  box: Box;
}

type Hit = RaycastHit | null;

/** The rays of one instance: first the one beneath it, then those of its grid. */
interface Probe extends InstanceWithBox {
  /**
   * "-y" for 2D instances whatever the options say, so it can differ between probes of the same
   * search.
   */
  up: Up;
  xs: number[];
  ys: number[];
  rays: SurfaceRay[];
  hits: Hit[];
}

/**
 * A budget for all instances together, not for each.
 */
const maxGridRays = 4096;
const maxSummarizedGrids = 10;

function makeProbe(instance: InstanceWithBox, up: Up, gridSize: number): Probe {
  // The defaults give a box without Z a flat one at 0.
  const [left = 0, top = 0, bottomZ = 0] = instance.box.min;
  const [right = 0, bottom = 0, topZ = 0] = instance.box.max;
  const [x, y, z] = [(left + right) / 2, (top + bottom) / 2, (bottomZ + topZ) / 2];
  // Takes the middle of equal cells, so no sample lies on the edge of the box. From 0 to 100 with
  // 4 points: 12.5, 37.5, 62.5 and 87.5. A grid of 0 gives no samples, hence no grid rays.
  const sample = (min: number, max: number) =>
    mapFor(0, gridSize, (index) => min + ((index + 0.5) * (max - min)) / gridSize);
  const [xs, ys] = [sample(left, right), sample(top, bottom)];
  // With "z" up the rays go row by row, all the `xs` for each Y, as `describeGrid` expects. With
  // "-y" up there is a single row, at the middle depth. Each ray starts 1 outside of the box and
  // ends 1 beyond it: for Z from 0 to 10, it goes from 11 to -1.
  const gridRays =
    up === 'z'
      ? ys.flatMap((y) => xs.map((x) => makeSurfaceRay([x, y, topZ + 1], up, topZ - bottomZ + 2)))
      : xs.map((x) => makeSurfaceRay([x, top - 1, z], up, bottom - top + 2));
  // Starts at the top of the box, so a surface that the instance is sunk into is found too. Only
  // this ray excludes the instance itself; those of the grid can hit it.
  const beneath = makeSurfaceRay(up === 'z' ? [x, y, topZ] : [x, top, z], up);
  return {
    ...instance,
    up,
    xs,
    ys,
    rays: [{ ...beneath, excludedInstanceUuid: instance.uuid }, ...gridRays],
    hits: [],
  };
}

/**
 * `gap` is the distance from the bottom of the box down to the surface. A bottom at Z=30 above a
 * hit at Z=10 gives 20; 0 means touching, and a negative gap means that the instance is sunk into
 * the surface.
 */
const describeSurfaceBeneath = ({ up, box, hits: [hit] }: Probe) =>
  hit
    ? {
        ...(up === 'z' ? { z: round(hit.z) } : { y: round(hit.y) }),
        objectName: hit.objectName,
        id: shortenUuid(hit.instanceUuid),
        gap: round(up === 'z' ? box.min[2]! - hit.z : hit.y - box.max[1]!),
      }
    : null;

function describeGrid({ up, mode, xs, ys, hits: [, ...hits] }: Probe) {
  // Highest first: the largest Z, or the smallest Y as Y grows downwards. `filter` makes a new
  // list, so sorting leaves the order of `hits` intact for the levels below.
  const byHeight = hits.filter((hit) => hit !== null).sort((a, b) => (up === 'z' ? b.z - a.z : a.y - b.y));
  const toPoint = (hit?: RaycastHit) =>
    hit ? { x: round(hit.x), y: round(hit.y), ...(mode === '3d' && { z: round(hit.z) }) } : null;
  // Misses stay as null, to keep each level at the place of its ray. With 3 columns, the second
  // row is then levels 3 to 5.
  const levels = hits.map((hit) => hit && round(up === 'z' ? hit.z : hit.y));
  return {
    highest: toPoint(byHeight[0]),
    lowest: toPoint(byHeight.at(-1)),
    xs: xs.map(round),
    ...(up === 'z'
      ? { ys: ys.map(round), z: ys.map((_, row) => levels.slice(row * xs.length, (row + 1) * xs.length)) }
      : { y: levels }),
  };
}

function summarizeGrid(probe: Probe): string {
  const { highest, lowest } = describeGrid(probe);
  const format = (point: object | null) =>
    point
      ? Object.entries(point)
          .map((entry) => entry.join('='))
          .join(', ')
      : 'none';
  return `${shortenUuid(probe.uuid)} ("${probe.objectName}"): highest ${format(highest)}; lowest ${format(lowest)}`;
}

/** `surfaces` has an entry for each instance. `grid` is the number of points per side, or 0. */
export async function findSurfacesBeneath(search: SurfaceSearch, instances: InstanceWithBox[], grid: number) {
  // Shares the budget out: for 100 instances, the root of 40.96 is 6.4, so a grid of 10 becomes 6.
  // A grid of 0 stays 0. At least 2 points per side are allowed, which goes over the budget above
  // 1024 instances.
  const gridSize = Math.min(grid, Math.max(2, Math.floor(Math.sqrt(maxGridRays / instances.length))));
  const probes = instances.map((instance) =>
    makeProbe(instance, instance.mode === '2d' ? '-y' : search.options.up, gridSize),
  );
  const sentences = [await showScopeInInGameEditor(search)];
  // A request has a single mode, so 3D and 2D probes are cast apart.
  for (const mode of ['3d', '2d'] as const) {
    const ofMode = probes.filter((probe) => probe.mode === mode);
    const hits = await raycastInBatches(
      search,
      mode,
      ofMode.flatMap((probe) => probe.rays),
    );
    // `splice` takes the hits off the front, so the probes must be visited in the order in which
    // their rays were joined.
    for (const probe of ofMode) probe.hits = hits.splice(0, probe.rays.length);
  }
  if (gridSize < grid)
    sentences.push(
      `The grids have ${gridSize} points per side instead of ${grid}, for the ${instances.length} instances described: describe fewer instances (\`filter_by_object_name\`) for finer grids.`,
    );
  if (grid > 0)
    sentences.push(
      `Highest and lowest points of the surface grids: ${probes.slice(0, maxSummarizedGrids).map(summarizeGrid).join(' | ')}.`,
    );
  // `surfaces` follows the order of `instances`, not that of the two modes, so callers can match
  // them by index.
  return {
    message: sentences.join(' '),
    surfaces: probes.map((probe) => ({
      surfaceBeneath: describeSurfaceBeneath(probe),
      ...(grid > 0 && { surfaceGrid: describeGrid(probe) }),
    })),
  };
}
