import type { HasPieces } from '../../internal/pieces';
import { repetitions } from './RecentChanges';

/** In characters. What doesn't fit into a message comes with the next ones. */
const mostTold = 4000;
/** For a new owner, there are no next ones. The service takes twice as much. */
const mostGiven = 500_000;

/** Tells of a large state, piece by piece. */
export class PieceNews {
  /** Those that were told longest ago come first. */
  private readonly known = new Map<string, { change: number; toTell: number }>();

  /** Somebody needs all of them. */
  repeat(): void {
    for (const piece of this.known.values()) piece.toTell = repetitions;
  }
  /** Returns undefined when there is nothing to tell. With `isWhole`, some are repeated that haven't changed. */
  pick(object: HasPieces, isWhole: boolean, isGiven = false): Record<string, unknown> | undefined {
    for (const [name, change] of object.pieceChanges)
      if (this.known.get(name)?.change !== change) this.known.set(name, { change, toTell: repetitions });
    const due = [...this.known]
      .filter(([, { toTell }]) => isWhole || toTell > 0)
      .sort(([, one], [, other]) => other.toTell - one.toTell);
    const picked: Record<string, unknown> = {};
    let size = 0;
    for (const [name, piece] of due) {
      if (size > (isGiven && piece.toTell > 0 ? mostGiven : mostTold)) break;
      picked[name] = object.readPiece(name);
      size += JSON.stringify(picked[name]).length;
      piece.toTell = Math.max(0, piece.toTell - 1);
      this.known.delete(name);
      this.known.set(name, piece);
    }
    return size > 0 ? picked : undefined;
  }
}
