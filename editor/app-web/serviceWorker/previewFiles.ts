/** The answers to requests for the files of previews. */
import { getBrowserSWPreviewFile } from '@editor/preview/storedPreviewFiles';

/**
 * A game is outside input, and served from the editor's site. This gives its page an origin that nothing else has. The
 * editor's is within reach again with "allow-same-origin", and its tab with "allow-popups-to-escape-sandbox", as a game
 * can navigate its opener then: never add these.
 */
const sandbox = [
  'sandbox',
  'allow-downloads',
  'allow-forms',
  'allow-modals',
  'allow-orientation-lock',
  'allow-pointer-lock',
  'allow-popups',
  'allow-presentation',
  'allow-scripts',
].join(' ');

const answerWithText = (status: number, text: string): Response =>
  new Response(text, { status, headers: { 'Content-Type': 'text/plain' } });

export async function answerPreviewRequest(path: string): Promise<Response> {
  try {
    const file = await getBrowserSWPreviewFile(path);
    if (!file) {
      console.warn(`[ServiceWorker] There is no file of a preview at ${path}.`);
      return answerWithText(404, 'File not found in browser SW preview storage');
    }
    return new Response(file.bytes, {
      headers: {
        'Content-Type': file.contentType || 'application/octet-stream',
        // The next preview has other files under the same URLs.
        'Cache-Control': 'no-store, no-cache, must-revalidate',
        Pragma: 'no-cache',
        Expires: '0',
        'Access-Control-Allow-Origin': '*',
        'Content-Security-Policy': sandbox,
      },
    });
  } catch (error) {
    console.error(`[ServiceWorker] The file of a preview at ${path} can't be read:`, error);
    const message = error instanceof Error ? error.message : String(error);
    return answerWithText(500, `Error loading file from browser SW preview storage: ${message}`);
  }
}
