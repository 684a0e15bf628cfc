import { clamp } from '@runtime/engine';
import type { Area } from '../../internal/Terrain';

const mostCellsPerSide = 16;

/** The exact height of floors. A navigation mesh only knows it to a cell or two, so feet would hover. */
export class FloorHeights {
  private readonly cells = new Map<number, number[]>();
  /** About a cell for each triangle: a large level has thousands of tiles, most of them with a flat floor. */
  private readonly cellsPerSide: number;
  private readonly cellSize: number;

  constructor(
    private readonly triangles: readonly number[],
    private readonly area: Area,
  ) {
    this.cellsPerSide = Math.min(mostCellsPerSide, Math.ceil(Math.sqrt(triangles.length / 9)));
    this.cellSize = Math.max(area.right - area.left, area.bottom - area.top) / this.cellsPerSide;
    for (let first = 0; first < triangles.length; first += 9) {
      if (Math.abs(this.getUpwardArea(first)) < 1e-3) continue;
      const columns = [0, 3, 6].map((offset) => this.toCell(triangles[first + offset]! - area.left));
      const rows = [1, 4, 7].map((offset) => this.toCell(triangles[first + offset]! - area.top));
      for (let row = Math.min(...rows); row <= Math.max(...rows); row++)
        for (let column = Math.min(...columns); column <= Math.max(...columns); column++) {
          const key = row * this.cellsPerSide + column;
          if (!this.cells.get(key)?.push(first)) this.cells.set(key, [first]);
        }
    }
  }

  /** The highest floor within a tolerance of `z`, or else `z`. */
  find(x: number, y: number, z: number, tolerance: number): number {
    const { triangles: at, area: within } = this;
    let highest = Number.NEGATIVE_INFINITY;
    const cell = this.toCell(y - within.top) * this.cellsPerSide + this.toCell(x - within.left);
    for (const a of this.cells.get(cell) ?? []) {
      const area = this.getUpwardArea(a);
      const fromX = x - at[a]!;
      const fromY = y - at[a + 1]!;
      const towardB = (fromX * (at[a + 7]! - at[a + 1]!) - fromY * (at[a + 6]! - at[a]!)) / area;
      const towardC = (fromY * (at[a + 3]! - at[a]!) - fromX * (at[a + 4]! - at[a + 1]!)) / area;
      if (towardB < -1e-6 || towardC < -1e-6 || towardB + towardC > 1 + 1e-6) continue;
      const height = at[a + 2]! + towardB * (at[a + 5]! - at[a + 2]!) + towardC * (at[a + 8]! - at[a + 2]!);
      if (Math.abs(height - z) <= tolerance) highest = Math.max(highest, height);
    }
    return Number.isFinite(highest) ? highest : z;
  }

  private toCell(distance: number): number {
    return clamp(Math.floor(distance / this.cellSize), 0, this.cellsPerSide - 1);
  }
  private getUpwardArea(a: number): number {
    const at = this.triangles;
    return (
      (at[a + 3]! - at[a]!) * (at[a + 7]! - at[a + 1]!) - (at[a + 4]! - at[a + 1]!) * (at[a + 6]! - at[a]!)
    );
  }
}
