import { getAiAttachmentFile, MAX_ATTACHMENTS_PER_MESSAGE } from '@editor/generation-api/attachments';
import { readResponse } from '@foundation/files/readResponse';
import type { AiChats } from '../AiChats';

/** The files behind attachments, by their id. Those that can't be had any more are left out. */
export async function getAttachedFiles(
  { getService }: Pick<AiChats, 'getService'>,
  attachmentIds: readonly string[],
): Promise<Map<string, File>> {
  const files = new Map<string, File>();
  await Promise.all(
    attachmentIds.map(async (id) => {
      const file = getAiAttachmentFile(id);
      // Copied: a picked file can't be read any more once it changes on disk, and projects may store it much later.
      const content = await file?.arrayBuffer().catch(() => null);
      if (file && content) files.set(id, new File([content], file.name, { type: file.type }));
    }),
  );
  const missing = attachmentIds.filter((id) => !files.has(id));
  const service = await getService();
  for (let start = 0; start < missing.length; start += MAX_ATTACHMENTS_PER_MESSAGE) {
    const ids = missing.slice(start, start + MAX_ATTACHMENTS_PER_MESSAGE);
    const downloads = await service.createAiAttachmentDownloads(ids);
    await Promise.all(
      downloads.map(async ({ attachmentId, url, name = attachmentId, mimeType, error }) => {
        if (error || !url) return;
        const response = await fetch(url);
        if (!response.ok) throw new Error(`The attached file "${name}" can't be downloaded.`);
        files.set(attachmentId, new File([await readResponse(response)], name, { type: mimeType }));
      }),
    );
  }
  return files;
}
