import { getEmbeddedGameFrameHoleRect } from './EmbeddedGameFrameHole';
import type { InGameEdition } from './InGameEdition';

/** View commands tell the game which part of it no panel covers, in fractions of its size. */
export function sendViewCommand(edition: InGameEdition, command: string): void {
  const hole = getEmbeddedGameFrameHoleRect();
  const frame = edition.element?.getBoundingClientRect();
  if (!hole || !frame?.width || !frame.height) return;
  const visibleScreenArea = {
    minX: (hole.left - frame.left) / frame.width,
    minY: (hole.top - frame.top) / frame.height,
    maxX: (hole.right - frame.left) / frame.width,
    maxY: (hole.bottom - frame.top) / frame.height,
  };
  edition.send({ command, payload: { visibleScreenArea } });
}
