/*
 * Turns resource files into textures, 3D models and fonts, mostly as readers that a
 * `ResourceCache` calls. A reader fetches or opens its file, checks it, and rejects with a message
 * that the cache keeps as the entry's error. Videos and models draw on the `TextureBudget` given
 * to their makers: pixels are reserved before decoding and given back once, either when reading
 * fails or later in `free`. Images go through `readTexture`, whose caller brings its own
 * `reserve`.
 */
import { fetchResourceFile, fetchResourceText } from '@editor/resources/fetchResourceFile';
import { dracoDecoderPath } from '@foundation/files/dracoDecoder';
import { shouldFetchResourceWithCredentials } from '@foundation/files/projectResourcesUrls';
import { fetchBytes } from '@foundation/files/readResponse';
import { t } from '@foundation/i18n';
import { assertDrawable } from '@foundation/images/assertDrawable';
import { countPixels, type TextureBudget } from '@foundation/images/TextureBudget';
import { isSvg, makeImageTexture, readImage } from '@runtime/drawing/imageTextures';
import { freeModel } from '@runtime/drawing/models/freeModel';
import { type Model, readModel } from '@runtime/drawing/models/readModel';
import { bitmapFontTextParser, bitmapFontXMLStringParser, Texture, VideoSource } from 'pixi.js';
import { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';
import type { FileReader } from './ResourceCache';

/** What nearly all graphics cards take. */
const largestImageSide = 8192;

/**
 * Looks at the longer side alone: 8192 × 8192 passes, while 8193 × 10 is refused in spite of its
 * few pixels.
 */
function checkImageSize(width: number, height: number): void {
  if (Math.max(width, height) <= largestImageSide) return;
  throw new Error(
    t('the image has {width} × {height} pixels, and graphics cards take {largest} on each side', {
      width,
      height,
      largest: largestImageSide,
    }),
  );
}

/** `reserve` is called with the number of pixels before they are decoded, and throws to refuse the image. */
export async function readTexture(
  url: string,
  label: string,
  isSmooth: boolean,
  reserve?: (pixels: number) => void,
): Promise<Texture> {
  const bytes = await fetchResourceFile(url);
  // Comes before `readImage`, so an SVG that is refused here has reserved no pixels.
  if (isSvg(bytes)) await assertDrawableSvg(bytes);
  const image = await readImage(bytes, (width, height) => {
    // Checked before `reserve`, so an image with too long a side takes nothing from the budget.
    checkImageSize(width, height);
    reserve?.(width * height);
  });
  return makeImageTexture(image, label, isSmooth);
}

async function assertDrawableSvg(bytes: ArrayBuffer): Promise<void> {
  const url = URL.createObjectURL(new Blob([bytes], { type: 'image/svg+xml' }));
  // The URL keeps the blob in memory until it is revoked, hence `finally`: a refused image must
  // let go of it too.
  await assertDrawable(url).finally(() => URL.revokeObjectURL(url));
}

/**
 * Call it only for an event that is still to come, or the promise may never settle. A second call
 * replaces the `onerror` of the first, which has settled by then.
 */
function waitForVideo(video: HTMLVideoElement, event: 'loadedmetadata' | 'loadeddata'): Promise<void> {
  return new Promise((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true });
    video.onerror = () => reject(new Error(t('the file is missing, or no video that this browser can play')));
  });
}

/** Shows the first frame. */
export const makeVideoReader = (textures: TextureBudget): FileReader<Texture> => ({
  kind: 'video',
  async read(url, { name }) {
    const video = document.createElement('video');
    // Has to be set before `src`, which starts the request: without CORS, WebGL refuses the frames
    // of a video from another origin.
    video.crossOrigin = shouldFetchResourceWithCredentials(url) ? 'use-credentials' : 'anonymous';
    video.muted = true;
    video.preload = 'auto';
    video.src = url;
    let pixels = 0;
    try {
      await waitForVideo(video, 'loadedmetadata');
      // Known from the metadata, before a frame is needed: 1920 × 1080 reserves 2,073,600 pixels.
      // A file with sound only gives 0.
      const count = video.videoWidth * video.videoHeight;
      if (!count) throw new Error(t('the video has no picture'));
      textures.reserve(count);
      // Set only after `reserve` has returned. If that throws, `pixels` is still 0 and the `catch`
      // gives back nothing that was never taken.
      pixels = count;
      // The first frame may have arrived already, and its event wouldn't be sent a second time.
      if (video.readyState < video.HAVE_CURRENT_DATA) await waitForVideo(video, 'loadeddata');
      const source = new VideoSource({ resource: video, autoPlay: false, autoLoad: false, label: name });
      await source.load();
      return new Texture({ source });
    } catch (error) {
      textures.release(pixels);
      // It would keep its decoded frames until the page needs memory.
      video.removeAttribute('src');
      // Removing the attribute doesn't stop the element by itself; `load` makes it drop the media
      // it had selected.
      video.load();
      throw error;
    }
  },
  free({ source }) {
    // Nothing stores the count, so the size of the source must still give the number that `read`
    // reserved.
    textures.release(source.pixelWidth * source.pixelHeight);
    source.unload();
  },
});

/**
 * Made for the first model and then shared by all of them.
 */
let dracoLoader: DRACOLoader | undefined;

/** The pixels of each model's textures. */
const texturePixels = new WeakMap<Model, number>();

export const makeModelReader = (textures: TextureBudget): FileReader<Model> => ({
  kind: 'model3D',
  async read(url) {
    dracoLoader ??= new DRACOLoader().setDecoderPath(dracoDecoderPath);
    let pixels = 0;
    let hasFailed = false;
    // Asked for a texture before it is decoded; `false` means that it must not be.
    const mayDecode = async (textureUrl: string) => {
      const count = await countPixels(textureUrl);
      // A damaged model fails while its textures are still on their way: nobody would release them.
      if (count === null || hasFailed) return false;
      // Nothing is awaited between the check above and the sum below, so the `catch` can't run in
      // between and miss these pixels. Two textures of 1024 × 1024 bring `pixels` to 2,097,152.
      textures.reserve(count);
      pixels += count;
      return true;
    };
    try {
      const options = { dracoLoader, mayDecode, fetchBuffer: fetchBytes };
      const model = await readModel(await fetchResourceFile(url), url, options);
      texturePixels.set(model, pixels);
      return model;
    } catch (error) {
      // From here on, textures that are still being counted get `false` and reserve nothing more.
      hasFailed = true;
      textures.release(pixels);
      throw error;
    }
  },
  free: (model) => {
    textures.release(texturePixels.get(model) ?? 0);
    freeModel(model.scene);
  },
});

export const fontReader: FileReader<FontFace> = {
  kind: 'font',
  async read(url) {
    const bytes = await fetchResourceFile(url);
    // PixiJS and the browser cache texts by family and never forget one, so its name only changes with the content.
    const [hash] = new BigUint64Array(await crypto.subtle.digest('SHA-256', bytes));
    // The digest's 32 bytes make four 64-bit numbers, of which the first is used.
    const font = new FontFace(`project-font-${hash}`, bytes);
    await font.load().catch((cause: unknown) => {
      throw new Error(t('the file is no font that this browser can show'), { cause });
    });
    // Reached only by a font that loaded, so a failed one leaves nothing in the document.
    document.fonts.add(font);
    return font;
  },
  // Removes this one face. Another resource with the same bytes has a `FontFace` of its own under
  // the same family, and keeps it.
  free: (font) => void document.fonts.delete(font),
};

export const bitmapFontReader: FileReader<string> = {
  kind: 'bitmapFont',
  async read(url) {
    const text = await fetchResourceText(url);
    // Trimmed for the test only: the text is returned as it was fetched.
    if (![bitmapFontTextParser, bitmapFontXMLStringParser].some((parser) => parser.test(text.trim())))
      throw new Error(t('the file is no bitmap font in the text or XML format of BMFont'));
    return text;
  },
};
