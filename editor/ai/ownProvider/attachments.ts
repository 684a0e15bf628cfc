/*
 * Looks up attached files by id and turns those it finds into two lists in the same order: records
 * of name, size and type, and the message parts for a chat model.
 */
import type { ChatPart } from '@app/channels';
import { getAiAttachmentFile } from '@editor/generation-api/attachments';
import { makeVisionCopy } from '@editor/generation-api/makeVisionCopy';
import type { AiMessageAttachment } from '@editor/services/generation';
import { readBlobAsDataUrl } from '@foundation/files/blobs';

/** Pictures go to the model as it sees them. Of all files it learns the id, under which tools find them. */
export async function readAttachments(
  attachmentIds: readonly string[],
): Promise<{ attachments: AiMessageAttachment[]; attachedParts: ChatPart[] }> {
  // An id without a file is dropped here, so it is missing from both lists.
  const files = attachmentIds.flatMap((attachmentId) => {
    const file = getAiAttachmentFile(attachmentId);
    return file ? [{ attachmentId, file }] : [];
  });
  const parts = await Promise.all(
    files.map(async ({ attachmentId, file }): Promise<ChatPart[]> => {
      const text = `Attached file "${file.name}", with the attachment id "${attachmentId}".`;
      if (!file.type.startsWith('image/')) return [{ type: 'text', text }];
      // If `makeVisionCopy` gives no copy, the file itself is encoded. Either way the picture
      // travels inside of the request, as a data URL.
      const url = await readBlobAsDataUrl((await makeVisionCopy(file)) ?? file);
      return [
        { type: 'text', text },
        { type: 'image_url', image_url: { url } },
      ];
    }),
  );
  return {
    attachments: files.map(({ attachmentId, file }) => ({
      attachmentId,
      name: file.name,
      size: file.size,
      mimeType: file.type,
    })),
    attachedParts: parts.flat(),
  };
}
