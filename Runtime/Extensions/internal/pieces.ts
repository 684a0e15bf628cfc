/**
 * Implemented by objects with a state that is too large to be sent, or even compared, as a whole, such as the tiles of a
 * map. Online games share the pieces of it that have changed.
 */
export interface HasPieces {
  /** How often each piece has changed, by its name. Those that are as they were at first aren't listed. */
  readonly pieceChanges: ReadonlyMap<string, number>;
  /** Returns plain JSON. */
  readPiece(name: string): unknown;
  /** Both come from another player, who can send anything. */
  writePiece(name: string, value: unknown): void;
}

export const hasPieces = (object: object): object is HasPieces => 'pieceChanges' in object;

export const countChange = (changes: Map<string, number>, name: string): void =>
  void changes.set(name, (changes.get(name) ?? 0) + 1);
