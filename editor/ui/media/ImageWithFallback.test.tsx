// @vitest-environment happy-dom

import { fireEvent, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { ImageWithFallback } from './ImageWithFallback';

test('an image is shown once it has loaded, and a message when it fails', () => {
  const { rerender } = renderWidget(<ImageWithFallback src="a.png" alt="A" />);
  // Read from the computed style, because hiding depends on an attribute and a style rule, not on
  // an inline style.
  const getOpacity = () => getComputedStyle(screen.getByRole('img')).opacity;
  expect(getOpacity()).toBe('0');
  fireEvent.load(screen.getByRole('img'));
  expect(getOpacity()).not.toBe('0');

  rerender(<ImageWithFallback src="b.png" alt="B" />);
  // The load of the first image removed the attribute; the changed source has put it back.
  expect(getOpacity()).toBe('0');
  fireEvent.error(screen.getByRole('img'));
  screen.getByText('Missing Content');

  // It is tried again when it comes back.
  rerender(<ImageWithFallback src="a.png" alt="A" />);
  // Passing through a.png cleared the remembered failure, so b.png gets a new image element.
  rerender(<ImageWithFallback src="b.png" alt="B" />);
  expect(screen.queryByText('Missing Content')).toBeNull();

  // A URL that is being typed.
  rerender(<ImageWithFallback src="https://" alt="C" />);
  // The text isn't empty, so the image is attempted and its error brings up the message.
  fireEvent.error(screen.getByRole('img'));
  screen.getByText('Missing Content');
});
