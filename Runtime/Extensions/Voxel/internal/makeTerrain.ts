import type { BlockName } from './blocks';

export interface TerrainSettings {
  seed: number;
  terrainStyle: string;
  treeDensity: number;
  caves: boolean;
  plants: boolean;
  /** In whole blocks. */
  height: number;
  /** How many layers are below Z = 0. */
  waterLevel: number;
}

/**
 * Returns the blocks of a square of columns. A column has `height + 1` blocks, from the floor up to a layer of air, and
 * starts at `(y * size + x) * (height + 1)`. A block is the same in every square that holds it.
 */
export type Terrain = (left: number, top: number, size: number) => Uint8Array;

/** Workers run the source text of this function: it must not refer to anything outside of it. */
export function makeTerrain(settings: TerrainSettings, ids: Record<BlockName, number>): Terrain {
  const { seed, terrainStyle, treeDensity, height, waterLevel } = settings;
  const stride = height + 1;
  const isFlat = terrainStyle === 'flat';
  const snowLine = waterLevel + 0.55 * (height - waterLevel);
  /** Around the origin there is dry land, without trees or cave entrances. */
  const clearing = 8;
  /** From the clearing to the full relief. */
  const foothills = terrainStyle === 'mountains' ? 90 : 36;

  const mix = (from: number, to: number, part: number) => from + (to - from) * part;
  const ease = (part: number) => (part <= 0 ? 0 : part >= 1 ? 1 : part * part * (3 - 2 * part));
  /** From 0 to 1. */
  function random(x: number, y: number, salt: number): number {
    let bits = Math.imul(seed, 0x9e3779b1) ^ Math.imul(salt, 0x7feb352d);
    bits = Math.imul(bits ^ (bits >>> 16) ^ x, 0x85ebca6b);
    bits = Math.imul(bits ^ (bits >>> 13) ^ y, 0xc2b2ae35);
    bits = Math.imul(bits ^ (bits >>> 16), 0x27d4eb2f);
    return ((bits ^ (bits >>> 15)) >>> 0) / 2 ** 32;
  }
  /** Value noise, from -1 to 1. */
  function noise(x: number, y: number, wavelength: number, salt: number): number {
    const cellX = Math.floor(x / wavelength);
    const cellY = Math.floor(y / wavelength);
    const partX = ease(x / wavelength - cellX);
    const near = mix(random(cellX, cellY, salt), random(cellX + 1, cellY, salt), partX);
    const far = mix(random(cellX, cellY + 1, salt), random(cellX + 1, cellY + 1, salt), partX);
    return mix(near, far, ease(y / wavelength - cellY)) * 2 - 1;
  }

  /** Above the water, in a world of the default height. */
  function getRelief(x: number, y: number): number {
    const broad = noise(x, y, 83, 1);
    const detail = noise(x, y, 31, 2) + 0.35 * noise(x, y, 13, 3);
    if (terrainStyle === 'plains') return 3.5 + 3 * broad + 1.2 * detail;
    if (terrainStyle === 'islands') return -4 + 12 * noise(x, y, 47, 1) + 4 * detail;
    if (terrainStyle === 'mountains') return -4 + 58 * (1 - Math.abs(broad)) ** 2 + 7 * detail;
    return 5 + 12 * broad + 6 * detail;
  }
  /** The number of solid blocks in a column. */
  function getGround(x: number, y: number): number {
    if (isFlat) return waterLevel;
    const relief = mix(2, (getRelief(x, y) * height) / 128, ease((Math.hypot(x, y) - clearing) / foothills));
    return Math.max(2, Math.min(height - 8, waterLevel + Math.round(relief)));
  }
  function getCover(x: number, y: number, ground: number): number {
    if (isFlat) return ids.grass;
    if (ground < waterLevel - 3) return ids.gravel;
    if (ground <= waterLevel + 1) return ids.sand;
    const level = ground + 3 * noise(x, y, 7, 4);
    return level > snowLine ? ids.snow : level > snowLine * 0.88 ? ids.stone : ids.grass;
  }

  /** Tunnels run where two 3D noises are both near 0. Each is a stack of 2D noises, 12 blocks apart. */
  function digCaves(column: Uint8Array, x: number, y: number, ceiling: number): void {
    const gap = 12;
    const sample = (level: number, salt: number) => noise(x + salt, y - salt, 23, salt + 2 * level);
    for (let level = 0, a = sample(0, 100), b = sample(0, 211); level * gap < ceiling; level++) {
      const nextA = sample(level + 1, 100);
      const nextB = sample(level + 1, 211);
      for (let z = Math.max(2, level * gap); z < Math.min(ceiling, (level + 1) * gap); z++) {
        const part = z / gap - level;
        if (mix(a, nextA, part) ** 2 + mix(b, nextB, part) ** 2 < 0.018) column[z] = ids.air;
      }
      a = nextA;
      b = nextB;
    }
  }

  function fillColumn(column: Uint8Array, x: number, y: number): void {
    const ground = getGround(x, y);
    const cover = getCover(x, y, ground);
    const soil = cover === ids.grass ? ids.dirt : cover === ids.snow ? ids.stone : cover;
    column
      .fill(ids.stone, 0, ground)
      .fill(soil, Math.max(0, ground - 4), ground)
      .fill(ids.water, ground, waterLevel);
    column[ground - 1] = cover;
    column[0] = ids.basalt;
    // Water doesn't flow: caves stay clear of lakes.
    const isSealed = ground < waterLevel + 4 || Math.hypot(x, y) < 2 * clearing;
    if (settings.caves) digCaves(column, x, y, isSealed ? ground - 5 : ground);
    if (!settings.plants || column[ground - 1] !== ids.grass) return;
    const luck = random(x, y, 5);
    if (luck < 0.1)
      column[ground] =
        luck < 0.008 ? ids['blue flower'] : luck < 0.02 ? ids['yellow flower'] : ids['tall grass'];
  }

  /** Each cell of a grid may have one tree. */
  const treeCell = 5;
  function plantTree(
    cellX: number,
    cellY: number,
    put: (x: number, y: number, z: number, id: number) => void,
  ): void {
    const x = cellX * treeCell + Math.floor(random(cellX, cellY, 6) * 4);
    const y = cellY * treeCell + Math.floor(random(cellX, cellY, 7) * 4);
    const chance = treeDensity ** 2 * (1 + 2.5 * (1 - treeDensity) * noise(x, y, 53, 8));
    if (random(cellX, cellY, 9) >= chance || Math.hypot(x, y) < clearing + 4) return;
    const column = new Uint8Array(stride);
    fillColumn(column, x, y);
    const ground = getGround(x, y);
    if (column[ground - 1] !== ids.grass) return;

    const isConifer = noise(x, y, 67, 10) > 0.25;
    const radii = isConifer ? [2.3, 1.2, 2.1, 1.2, 1, 0] : [2.3, 2.5, 1.5, 1];
    const crown = ground + 2 + Math.floor(random(cellX, cellY, 11) * 2) + (isConifer ? 0 : 1);
    radii.forEach((radius, level) => {
      for (let dy = -2; dy <= 2; dy++)
        for (let dx = -2; dx <= 2; dx++)
          if (Math.hypot(dx, dy) <= radius)
            put(x + dx, y + dy, crown + level, isConifer ? ids['dark leaves'] : ids.leaves);
    });
    for (let z = ground; z < crown + radii.length - 2; z++) put(x, y, z, ids.log);
  }

  return (left, top, size) => {
    const blocks = new Uint8Array(size * size * stride);
    for (let y = 0, start = 0; y < size; y++)
      for (let x = 0; x < size; x++, start += stride)
        fillColumn(blocks.subarray(start, start + stride), left + x, top + y);

    function put(x: number, y: number, z: number, id: number): void {
      if (x < left || y < top || x >= left + size || y >= top + size || z >= height) return;
      const index = ((y - top) * size + x - left) * stride + z;
      if (id === ids.log || blocks[index] === ids.air) blocks[index] = id;
    }
    for (let y = Math.floor((top - 2) / treeCell); y * treeCell < top + size + 2; y++)
      for (let x = Math.floor((left - 2) / treeCell); x * treeCell < left + size + 2; x++)
        plantTree(x, y, put);
    return blocks;
  };
}
