import type { VectorPolygon2d } from '@core/library';
import { shouldFetchResourceWithCredentials } from '@foundation/files/projectResourcesUrls';
import { assertDrawable } from '@foundation/images/assertDrawable';

const minOpaqueAlpha = 64;

/** The outer edges of the opaque pixels, or null when there is none. */
export function findOpaqueBounds({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>) {
  const hasOpaquePixel = (left: number, top: number, right: number, bottom: number) => {
    for (let y = top; y < bottom; y++)
      for (let x = left; x < right; x++) if (data[(y * width + x) * 4 + 3]! >= minOpaqueAlpha) return true;
    return false;
  };
  let [left, top, right, bottom] = [0, 0, width, height];
  while (top < height && !hasOpaquePixel(0, top, width, top + 1)) top++;
  if (top === height) return null;
  while (!hasOpaquePixel(0, bottom - 1, width, bottom)) bottom--;
  while (!hasOpaquePixel(left, top, left + 1, bottom)) left++;
  while (!hasOpaquePixel(right - 1, top, right, bottom)) right--;
  return { left, top, right, bottom };
}

async function readPixels(url: string): Promise<ImageData> {
  await assertDrawable(url);
  const image = new Image();
  if (/^https?:\/\//.test(url))
    image.crossOrigin = shouldFetchResourceWithCredentials(url) ? 'use-credentials' : 'anonymous';
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = () => reject(new Error('Failed to load image'));
    image.src = url;
  });
  const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
  if (!context) throw new Error('Unable to get 2D context.');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, image.width, image.height);
}

/** A mask of one rectangle around the opaque pixels of an image. The caller owns it. */
export async function computeOpaqueBoundsMask(url: string): Promise<VectorPolygon2d> {
  const bounds = findOpaqueBounds(await readPixels(url));
  if (!bounds) throw new Error('No non-transparent pixel found while scanning rows from top to bottom.');
  const { left, top, right, bottom } = bounds;
  const rectangle = vn.Polygon2d.createRectangle(right - left, bottom - top);
  rectangle.move((left + right) / 2, (top + bottom) / 2);
  const mask = new vn.VectorPolygon2d();
  mask.push_back(rectangle);
  rectangle.delete();
  return mask;
}
