import { type Box, blockNames, type Triple } from './blocks';

/** A cube of 16 blocks a side, at `(y * 16 + x) * 16 + z`. It holds a changed block's id plus 1, and else 0. */
export interface Section {
  /** In sections. */
  at: Triple;
  cells: Uint8Array;
}
/** The position of a section, then its cells as pairs of a count and a value. */
export type PackedSection = number[];

const cellCount = 16 ** 3;
const keyOf = (x: number, y: number, z: number) => `${x} ${y} ${z}`;
/** The position of a section in its key. */
export const readKey = (key: string): Triple => {
  const [x = Number.NaN, y = Number.NaN, z = Number.NaN] = key.split(' ').map(Number);
  return [x, y, z];
};
/** The keys of the sections in a box, whether they have changes or not. */
export function listKeys({ min, max }: Box): string[] {
  const keys: string[] = [];
  for (let z = min[2] >> 4; z <= max[2] >> 4; z++)
    for (let y = min[1] >> 4; y <= max[1] >> 4; y++)
      for (let x = min[0] >> 4; x <= max[0] >> 4; x++) keys.push(keyOf(x, y, z));
  return keys;
}

export function packSection({ at, cells }: Section): PackedSection {
  const packed = [...at];
  for (let start = 0, end = 1; start < cellCount; start = end++) {
    while (end < cellCount && cells[end] === cells[start]) end++;
    packed.push(end - start, cells[start]!);
  }
  return packed;
}

/** The blocks that were changed, in block coordinates. */
export class Edits {
  private readonly sections = new Map<string, Section>();

  getKeys(): string[] {
    return [...this.sections.keys()];
  }
  getSection(x: number, y: number, z: number): Section | undefined {
    return this.sections.get(keyOf(x, y, z));
  }
  /** Returns -1 for a block that wasn't changed. */
  get(x: number, y: number, z: number): number {
    const section = this.getSection(x >> 4, y >> 4, z >> 4);
    return section ? section.cells[((y & 15) * 16 + (x & 15)) * 16 + (z & 15)]! - 1 : -1;
  }

  /** Both corners are included. */
  fill({ min, max }: Box, id: number): void {
    for (let z = min[2] >> 4; z <= max[2] >> 4; z++)
      for (let y = min[1] >> 4; y <= max[1] >> 4; y++)
        for (let x = min[0] >> 4; x <= max[0] >> 4; x++) {
          const { cells } = this.getSection(x, y, z) ?? this.addSection([x, y, z]);
          const [left, right] = [Math.max(0, min[0] - x * 16), Math.min(15, max[0] - x * 16)];
          const [bottom, top] = [Math.max(0, min[2] - z * 16), Math.min(15, max[2] - z * 16)];
          for (let row = Math.max(0, min[1] - y * 16); row <= Math.min(15, max[1] - y * 16); row++)
            for (let column = row * 16 + left; column <= row * 16 + right; column++)
              for (let layer = bottom; layer <= top; layer++) cells[column * 16 + layer] = id + 1;
        }
  }
  /** Takes over a section of others, also when they have none there. */
  copySection(at: Triple, { sections }: Edits): void {
    const key = keyOf(...at);
    const section = sections.get(key);
    if (section) this.sections.set(key, section);
    else this.sections.delete(key);
  }
  private addSection(at: Triple): Section {
    const section = { at, cells: new Uint8Array(cellCount) };
    this.sections.set(keyOf(...at), section);
    return section;
  }

  pack(): PackedSection[] {
    return [...this.sections.values()].map(packSection);
  }
  /** Returns null for anything that `pack` didn't write. */
  static unpack(packed: unknown): Edits | null {
    if (!Array.isArray(packed)) return null;
    const edits = new Edits();
    for (const numbers of packed) {
      if (!Array.isArray(numbers) || !numbers.every(Number.isInteger)) return null;
      const { cells } = edits.addSection(numbers.slice(0, 3) as Triple);
      let filled = 0;
      for (let index = 3; index < numbers.length; index += 2) {
        const [count, value] = [numbers[index], numbers[index + 1]];
        if (!(count > 0 && value >= 0 && value <= blockNames.length)) return null;
        cells.fill(value, filled, filled + count);
        filled += count;
      }
      if (filled !== cellCount) return null;
    }
    return edits;
  }
}
