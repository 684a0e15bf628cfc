import { assertDrawable } from '@foundation/images/assertDrawable';

/** In pixels. Models see no more. */
const longestSide = 1568;
/** In bytes. */
const largestImage = 1_000_000;
const directlyUsableTypes = ['image/png', 'image/jpeg', 'image/webp', 'image/gif'];
const quality = 0.85;

/** The size of the copy of an image that the model gets, or null if it gets the image itself. */
export function getVisionCopySize(
  { type, size }: Pick<File, 'type' | 'size'>,
  { width, height }: { width: number; height: number },
): { width: number; height: number } | null {
  const longest = Math.max(width, height);
  if (longest === 0) return null;
  if (directlyUsableTypes.includes(type) && size < largestImage && longest <= longestSide) return null;
  const scale = Math.min(1, longestSide / longest);
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

async function loadImage(file: File): Promise<HTMLImageElement | null> {
  const url = URL.createObjectURL(file);
  try {
    await assertDrawable(url);
    const image = Object.assign(new Image(), { src: url });
    await image.decode();
    return image;
  } catch {
    return null;
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** A smaller copy of an image that is large, or of an unusual type. Null if there is none to make. */
export async function makeVisionCopy(file: File): Promise<Blob | null> {
  const image = file.type.startsWith('image/') ? await loadImage(file) : null;
  const size = image && getVisionCopySize(file, { width: image.naturalWidth, height: image.naturalHeight });
  if (!image || !size) return null;
  const canvas = Object.assign(document.createElement('canvas'), size);
  const context = canvas.getContext('2d');
  if (!context) return null;
  context.drawImage(image, 0, 0, size.width, size.height);
  const encode = (type: string) =>
    new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  const webp = await encode('image/webp');
  return webp?.type === 'image/webp' ? webp : encode('image/jpeg');
}
