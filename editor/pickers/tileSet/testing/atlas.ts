/*
 * Lets tests give the atlas image a size and drag over it; `loadAtlas` comes first, as the atlas
 * ignores presses until then.
 */
import { fireEvent, screen } from '@testing-library/react';

const getImage = () => screen.getByRole('img', { name: 'Tile set' });

/** happy-dom neither loads nor lays out images. */
export function loadAtlas(width: number, height: number): void {
  const image = getImage();
  Object.defineProperties(image, { naturalWidth: { value: width }, naturalHeight: { value: height } });
  // Shown at its natural size from the origin, so client coordinates are pixels of the atlas.
  image.getBoundingClientRect = () => new DOMRect(0, 0, width, height);
  fireEvent.load(image);
}

/**
 * Without `to`, this is a click.
 */
export function dragOverAtlas(from: [x: number, y: number], to = from, pointerType = 'mouse'): void {
  const at = ([clientX, clientY]: number[]) => ({ clientX, clientY, pointerType });
  fireEvent.pointerDown(getImage(), at(from));
  fireEvent.pointerMove(getImage(), at(to));
  fireEvent.pointerUp(getImage(), at(to));
}
