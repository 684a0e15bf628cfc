import type { ScreenshotCapture } from '../options';
import { reportError } from '../reportError';

/** Takes the screenshots that a preview was asked for, each after its delay, and uploads them. */
export function takeCaptures(
  captures: readonly ScreenshotCapture[],
  takePicture: () => Promise<Blob | null>,
): void {
  for (const { delayInMilliseconds, signedUrl } of captures)
    setTimeout(async () => {
      try {
        const body = await takePicture();
        const headers = { 'Content-Type': 'image/png' };
        const answer = await fetch(signedUrl, { method: 'PUT', headers, body });
        if (!answer.ok) throw new Error(`the server answered ${answer.status}`);
      } catch (error) {
        reportError('A picture of the game could not be uploaded.', error);
      }
    }, delayInMilliseconds);
}
