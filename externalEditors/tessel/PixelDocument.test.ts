/*
 * Checks the frame operations and the resizing on drawings small enough to write out every
 * expected pixel. `drawingOf` builds them with the operations of the module itself, and `pixelsOf`
 * turns a drawing into a table with a row for each layer and a column for each frame.
 */
import { expect, test } from 'vitest';
import {
  createDocument,
  duplicateFrame,
  insertFrame,
  insertLayer,
  moveFrame,
  type PixelDocument,
  removeFrame,
  resizeDocument,
  setPicture,
} from './PixelDocument';

/** A drawing of one pixel a frame, with its number in each layer. */
function drawingOf(...layers: number[][]): PixelDocument {
  // It already has one frame and one layer, so both loops start at 1.
  let document = createDocument('Hero', 1, 1);
  for (let frame = 1; frame < layers[0]!.length; frame++)
    document = insertFrame(document, frame, { originalIndex: frame });
  for (let layer = 1; layer < layers.length; layer++) document = insertLayer(document, layer);
  layers.forEach((pictures, layer) => {
    pictures.forEach((pixel, frame) => {
      document = setPicture(document, layer, frame, Uint32Array.of(pixel));
    });
  });
  return document;
}
const pixelsOf = (document: PixelDocument) =>
  document.layers.map(({ pictures }) => pictures.map((picture) => picture[0]));

test('frames change in all layers together', () => {
  const document = drawingOf([1, 2, 3], [4, 5, 6]);
  expect(pixelsOf(moveFrame(document, 0, 2))).toEqual([
    [2, 3, 1],
    [5, 6, 4],
  ]);
  expect(moveFrame(document, 1, 0).frames[0]).toEqual({ originalIndex: 1 });
  const copied = duplicateFrame(document, 1);
  expect(pixelsOf(copied)[1]).toEqual([4, 5, 5, 6]);
  // The copy doesn't inherit the origin of frame 1, though it has its pixels.
  expect(copied.frames[2]).toEqual({});
  expect(pixelsOf(removeFrame(document, 1))).toEqual([
    [1, 3],
    [4, 6],
  ]);
  // An empty frame is inserted before the only one is removed, which leaves a single 0.
  expect(pixelsOf(removeFrame(drawingOf([7]), 0))).toEqual([[0]]);
  // Fails if one of the operations above changed its argument in place.
  expect(pixelsOf(document)[0]).toEqual([1, 2, 3]);
});

test('a drawing of another size keeps its middle or its corner, or is stretched', () => {
  const picture = Uint32Array.of(1, 2, 3, 4);
  const document = setPicture(createDocument('Hero', 2, 2), 0, 0, picture);
  const resized = (width: number, height: number, fit: Parameters<typeof resizeDocument>[3]) => [
    ...resizeDocument(document, width, height, fit).layers[0]!.pictures[0]!,
  ];
  // The offset is floor((4 - 2) * 0.5) = 1, so columns 0 and 3 fall outside the source and stay
  // empty.
  expect(resized(4, 2, 'centred')).toEqual([0, 1, 2, 0, 0, 3, 4, 0]);
  expect(resized(4, 2, 'top left')).toEqual([1, 2, 0, 0, 3, 4, 0, 0]);
  expect(resized(4, 2, 'stretched')).toEqual([1, 1, 2, 2, 3, 3, 4, 4]);
  // The middle of the only row falls on floor(0.5 * 2 / 1) = 1, so the lower row is taken and
  // nothing is blended.
  expect(resized(2, 1, 'stretched')).toEqual([3, 4]);
});
