/*
 * Turns the block ids of one chunk into vertex lists for its ground and its water. Two flood fills
 * first spread sky light and lamp light over the chunk and its margin. Then the blocks of the
 * chunk itself are visited: plants become crossed quads, and other shapes get a face wherever the
 * block in front neither is opaque nor has the same id.
 */
import type { blockTypes } from './blocks';

/** Quads, in blocks from the corner of their chunk at the floor of the world. */
export interface Quads {
  positions: Float32Array;
  /** U, V and the tile. */
  texels: Uint8Array;
  /** From 0 to 255: sky light, lamp light, how open the corner is, how much the face is turned to the sky. */
  lights: Uint8Array;
  indices: Uint32Array;
}
export interface ChunkMesh {
  ground: Quads;
  water: Quads;
}
export interface MeshRules {
  types: typeof blockTypes;
  lamp: number;
  chunkSize: number;
  /**
   * Both the brightest light level and the width of the margin: a level drops by one per block, so
   * light from beyond the margin is spent on the way.
   */
  lightRange: number;
}

/**
 * `blocks` holds the chunk and a margin of `lightRange` columns, laid out as by a `Terrain`.
 * Workers run the source text of this function: it must not refer to anything outside of it.
 */
export function meshChunk(
  blocks: Uint8Array,
  height: number,
  { types, lamp, chunkSize, lightRange }: MeshRules,
): ChunkMesh {
  const size = chunkSize + 2 * lightRange;
  // A column runs along Z with one spare cell on top, so that the highest block still has a cell
  // above it to take light from.
  const stepX = height + 1;
  const stepY = size * stepX;
  const steps = [stepX, stepY, 1];
  const neighbours = steps.flatMap((step) => [step, -step]);
  const opaque = Uint8Array.from(types, ({ shape }) => Number(shape === 'opaque'));
  // Foliage ends the full sky light, yet light still seeps into it, one level lower per block,
  // because only `opaque` stops `spread`.
  const shading = Uint8Array.from(types, ({ shape }) => Number(shape === 'opaque' || shape === 'foliage'));

  /** A flood fill. What wraps around the edge of the margin fades out before it reaches the chunk. */
  function spread(light: Uint8Array, queue: number[]): void {
    // The loop also visits what it pushes. The sources all start at `lightRange`, so cells are
    // reached brightest first.
    for (const index of queue) {
      const level = light[index]! - 1;
      for (const step of neighbours) {
        const next = index + step;
        if (next < 0 || next >= light.length || light[next]! >= level || opaque[blocks[next]!]) continue;
        light[next] = level;
        queue.push(next);
      }
    }
  }
  function lightBySky(): Uint8Array {
    const light = new Uint8Array(blocks.length);
    const roofs = Array.from({ length: size * size }, (_, column) => {
      let z = height;
      while (z > 0 && !shading[blocks[column * stepX + z]!]) light[column * stepX + z--] = lightRange;
      return z;
    });
    const sources: number[] = [];
    roofs.forEach((roof, column) => {
      // Cells beside a higher roof can light something sideways, and the lowest one can light
      // foliage below it. With a roof at 10 and the highest neighbour at 14, cells 11 to 14 are
      // queued; those above have lit cells around them.
      const highest = Math.max(roof + 1, ...[1, -1, size, -size].map((step) => roofs[column + step] ?? 0));
      for (let z = roof + 1; z <= highest; z++) sources.push(column * stepX + z);
    });
    spread(light, sources);
    return light;
  }
  function lightByLamps(): Uint8Array {
    const light = new Uint8Array(blocks.length);
    const sources: number[] = [];
    for (let index = blocks.indexOf(lamp); index >= 0; index = blocks.indexOf(lamp, index + 1)) {
      light[index] = lightRange;
      sources.push(index);
    }
    spread(light, sources);
    return light;
  }
  const skyLight = lightBySky();
  const lampLight = lightByLamps();
  const toByte = 255 / lightRange;

  const makeLists = () => ({
    positions: [] as number[],
    texels: [] as number[],
    lights: [] as number[],
    indices: [] as number[],
  });
  type Lists = ReturnType<typeof makeLists>;
  const ground = makeLists();
  const water = makeLists();
  const square = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const;

  const faces = [0, 1, 2].flatMap((axis) =>
    [1, -1].map((sign) => {
      // Taken in cyclic order, so that `square` winds the same way on the three positive sides. It
      // is reversed for the negative ones, or their faces would be turned inwards.
      const [u, v] = [(axis + 1) % 3, (axis + 2) % 3];
      const corners = (sign > 0 ? square : [...square].reverse()).map(([alongU, alongV]) => {
        const corner = [0, 0, 0];
        corner[axis] = Math.max(0, sign);
        corner[u] = alongU;
        corner[v] = alongV;
        const [x, y, z] = corner as [number, number, number];
        const texel = axis === 2 ? [x, y] : [axis === 0 ? y : x, 1 - z];
        return { x, y, z, texel, stepU: (2 * alongU - 1) * steps[u]!, stepV: (2 * alongV - 1) * steps[v]! };
      });
      const facing = axis === 2 ? (sign > 0 ? 255 : 110) : axis === 0 ? 195 : 150;
      // `side` picks one of the tiles of a type: 0 for the bottom, 1 for the four sides, 2 for the
      // top.
      return { step: sign * steps[axis]!, side: axis === 2 ? sign + 1 : 1, facing, corners };
    }),
  );

  function addFace(
    lists: Lists,
    face: (typeof faces)[number],
    index: number,
    x: number,
    y: number,
    z: number,
    top: number,
  ): void {
    const id = blocks[index]!;
    const front = index + face.step;
    const first = lists.positions.length / 3;
    const openness = face.corners.map((corner) => {
      const sideU = front + corner.stepU;
      const sideV = front + corner.stepV;
      // Light doesn't pass between two blocks that share an edge.
      const across = opaque[blocks[sideU]!] && opaque[blocks[sideV]!] ? sideU : sideU + corner.stepV;
      // Four cells meet at the corner. With two of them open, it gets the mean light of those two
      // and an openness of (2 - 1) * 85 = 85.
      let [open, sky, lamps] = [0, 0, 0];
      // Faces with an opaque block in front are skipped by the caller, so `open` is at least 1 and
      // can divide.
      for (const cell of [front, sideU, sideV, across]) {
        if (opaque[blocks[cell]!]) continue;
        open++;
        sky += skyLight[cell]!;
        lamps += lampLight[cell]!;
      }
      lists.positions.push(x + corner.x, y + corner.y, z + corner.z * top);
      lists.texels.push(corner.texel[0]!, corner.texel[1]!, types[id]!.tiles[face.side]!);
      if (id === lamp) lists.lights.push(0, 255, 255, 255);
      else lists.lights.push((sky / open) * toByte, (lamps / open) * toByte, (open - 1) * 85, face.facing);
      return open;
    });
    // Split along the brighter diagonal, or a dark corner would bleed across the face.
    const turn = openness[0]! + openness[2]! < openness[1]! + openness[3]! ? 1 : 0;
    // With openness 2, 4, 4, 4 the sums are 6 and 8, so `turn` is 1 and the triangles are 1 2 3
    // and 1 3 0: the dark corner stays in one of them.
    for (const corner of [0, 1, 2, 0, 2, 3]) lists.indices.push(first + ((corner + turn) % 4));
  }

  /** Two crossed quads, seen from both sides. */
  function addPlant(index: number, x: number, y: number, z: number): void {
    for (const isMirrored of [false, true]) {
      const first = ground.positions.length / 3;
      for (const [u, v] of square) {
        const along = 0.15 + 0.7 * u;
        ground.positions.push(x + along, y + (isMirrored ? 1 - along : along), z + v);
        ground.texels.push(u, 1 - v, types[blocks[index]!]!.tiles[1]!);
        ground.lights.push(skyLight[index]! * toByte, lampLight[index]! * toByte, 255, 235);
      }
      // The last six go the other way round, so that the back isn't culled.
      for (const corner of [0, 1, 2, 0, 2, 3, 2, 1, 0, 3, 2, 0]) ground.indices.push(first + corner);
    }
  }

  for (let y = 0; y < chunkSize; y++)
    for (let x = 0; x < chunkSize; x++)
      for (let z = 0; z < height; z++) {
        const index = (y + lightRange) * stepY + (x + lightRange) * stepX + z;
        const id = blocks[index]!;
        const { shape } = types[id]!;
        if (shape === 'empty') continue;
        if (shape === 'plant') {
          addPlant(index, x, y, z);
          continue;
        }
        const isWater = shape === 'water';
        // Only the surface is lowered. Water with more water above it stays full, or gaps would
        // show between the layers.
        const top = isWater && blocks[index + 1] !== id ? 0.88 : 1;
        for (const face of faces) {
          const front = blocks[index + face.step]!;
          // The same id in front hides the faces inside water or glass. At z 0 the cell below
          // would belong to another column.
          if (opaque[front] || front === id || (z === 0 && face.side === 0)) continue;
          addFace(isWater ? water : ground, face, index, x, y, z, top);
        }
      }

  const pack = ({ positions, texels, lights, indices }: Lists): Quads => ({
    positions: new Float32Array(positions),
    texels: new Uint8Array(texels),
    lights: new Uint8Array(lights),
    indices: new Uint32Array(indices),
  });
  return { ground: pack(ground), water: pack(water) };
}
