import { usageApi } from '@editor/services/usage';
import { isServiceWorkerSupported } from '@foundation/bootstrap/registerServiceWorker';
import { uploadBlobToSignedUrl } from '@foundation/files/uploads';
import { makeTimestampedId } from '@foundation/makeTimestampedId';
import { getServiceUrl, hasService } from '@foundation/services/serviceUrls';

/** Browsers without service workers can show previews from a host, if this run of the editor has one. */
export const areGamePagesUploaded = (): boolean => !isServiceWorkerSupported() && hasService('gamePreviews');

/** Returns the URL of the page, which asks this one for all other files. */
export async function uploadGamePage(html: string): Promise<string> {
  const key = `${makeTimestampedId()}/index.html`;
  const contentType = 'text/html';
  const { signedUrls } = await usageApi('POST /upload-options/signed-url', {
    body: { uploadType: 'preview', files: [{ key, contentType }] },
  });
  const [signedUrl, ...others] = signedUrls ?? [];
  if (!signedUrl || others.length > 0)
    throw new Error(
      'Unexpected response from the API (signed urls count is not the same as uploaded objects count).',
    );
  await uploadBlobToSignedUrl(new Blob([html]), { signedUrl, contentType });
  return `${getServiceUrl('gamePreviews')}/${key}`;
}
