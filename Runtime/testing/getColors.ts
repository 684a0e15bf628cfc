import type { OpenedPage } from '@core/testing/openPage';

/** The colours, as `#rrggbb`, that the next frame shows at some points of the game's image. */
export const getColors = (
  { page }: Pick<OpenedPage, 'page'>,
  points: [x: number, y: number][],
): Promise<string[]> =>
  page.evaluate(async (points) => {
    const { gamePage } = window as unknown as { gamePage: { takePicture(): Promise<Blob> } };
    const picture = await createImageBitmap(await gamePage.takePicture());
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    context.drawImage(picture, 0, 0);
    return points.map(([x, y]) => {
      const [red, green, blue] = context.getImageData(x, y, 1, 1).data;
      return `#${[red, green, blue].map((part) => part!.toString(16).padStart(2, '0')).join('')}`;
    });
  }, points);
