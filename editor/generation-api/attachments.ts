/** Files that users attach to a message for the AI. */
import { generationApi } from '@editor/services/generation';
import type { Session } from '@editor/services/makeServiceClient';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { makeTimestampedId } from '@foundation/makeTimestampedId';
import { Store } from '@foundation/Store';
import { makeVisionCopy } from './makeVisionCopy';
import { putFile } from './putFile';

export const MAX_ATTACHMENTS_PER_MESSAGE = 10;
/** In bytes. */
const largestAttachment = 15_000_000;

/** The files behind the attachments that were made in this window, by the attachment's id. */
const localAttachmentFiles = new Map<string, File>();

/** Undefined when the file was attached elsewhere, or before the page was loaded. */
export const getAiAttachmentFile = (attachmentId: string): File | undefined =>
  localAttachmentFiles.get(attachmentId);

/** Keeps a file under an attachment's id, for as long as the page lives. */
export const keepAiAttachmentFile = (attachmentId: string, file: File): void =>
  void localAttachmentFiles.set(attachmentId, file);

/** Uploads a file to the AI service, and returns the id of its attachment. */
export async function uploadAiAttachment(session: Session, file: File): Promise<string> {
  const mimeType = file.type || 'application/octet-stream';
  const copy = await makeVisionCopy(file);
  const visionCopy = copy && { mimeType: copy.type, size: copy.size };
  const { attachmentUploads } = await generationApi(
    'POST /ai-user-content/action/create-attachment-uploads',
    { session, body: { files: [{ name: file.name, mimeType, size: file.size, visionCopy }] } },
  );
  const [upload] = attachmentUploads;
  if (!upload) throw new Error('The service gave no address to upload the attachment to.');
  const { attachmentId, uploadUrl, visionCopyUploadUrl } = upload;
  await Promise.all([
    putFile(uploadUrl, file, mimeType),
    copy && visionCopyUploadUrl && putFile(visionCopyUploadUrl, copy, copy.type),
  ]);
  keepAiAttachmentFile(attachmentId, file);
  return attachmentId;
}

export type AiAttachmentError = 'too-many' | 'not-authenticated' | 'empty' | 'too-large' | 'upload-failed';

export const attachmentErrorTexts: Record<AiAttachmentError, MessageDescriptor> = {
  'too-many': msg('{MAX_ATTACHMENTS_PER_MESSAGE} files maximum', { MAX_ATTACHMENTS_PER_MESSAGE }),
  'not-authenticated': msg('Log in to attach files'),
  empty: msg('This file is empty'),
  'too-large': msg('Too large (15 MB maximum)'),
  'upload-failed': msg('Upload failed'),
};

/** A file that waits for its message to be sent. */
export interface AiAttachmentDraft {
  localId: string;
  file: File;
  status: 'uploading' | 'uploaded' | 'error';
  /** Null until it has been uploaded. */
  attachmentId: string | null;
  error: AiAttachmentError | null;
}

function checkFile({ size }: File, isSignedIn: boolean, count: number): AiAttachmentError | null {
  if (count >= MAX_ATTACHMENTS_PER_MESSAGE) return 'too-many';
  if (!isSignedIn) return 'not-authenticated';
  if (size === 0) return 'empty';
  return size > largestAttachment ? 'too-large' : null;
}

type Drafts = readonly AiAttachmentDraft[];

/** The drafts of all chats of a window: by the request's id, or under an empty key for a chat that isn't started yet. */
export class AiAttachmentDrafts {
  readonly store = new Store<{ draftsPerAiRequestId: ReadonlyMap<string, Drafts> }>({
    draftsPerAiRequestId: new Map(),
  });

  /** `getUpload` returns what uploads a file and resolves to the attachment's id; null while nobody may. */
  constructor(private readonly getUpload: () => ((file: File) => Promise<string>) | null) {}

  getDrafts(chatKey: string): Drafts {
    return this.store.getState().draftsPerAiRequestId.get(chatKey) ?? noDrafts;
  }

  private change(chatKey: string, change: (drafts: Drafts) => Drafts): void {
    this.store.update(({ draftsPerAiRequestId }) => ({
      draftsPerAiRequestId: new Map(draftsPerAiRequestId).set(chatKey, change(this.getDrafts(chatKey))),
    }));
  }

  addFiles(chatKey: string, files: Iterable<File>): void {
    const upload = this.getUpload();
    let count = this.getDrafts(chatKey).filter(({ error }) => !error).length;
    const added = [...files].map((file): AiAttachmentDraft => {
      const error = checkFile(file, !!upload, count);
      if (!error) count++;
      const status = error ? 'error' : 'uploading';
      return { localId: makeTimestampedId(), file, status, attachmentId: null, error };
    });
    this.change(chatKey, (drafts) => [...drafts, ...added]);
    for (const { localId, file, error } of added) {
      if (error || !upload) continue;
      const finish = (result: Partial<AiAttachmentDraft>) =>
        this.change(chatKey, (drafts) =>
          drafts.map((draft) => (draft.localId === localId ? { ...draft, ...result } : draft)),
        );
      upload(file).then(
        (attachmentId) => finish({ status: 'uploaded', attachmentId }),
        (reason) => {
          console.error('Unable to upload an attachment:', reason);
          finish({ status: 'error', error: 'upload-failed' });
        },
      );
    }
  }

  removeDraft(chatKey: string, localId: string): void {
    this.change(chatKey, (drafts) => drafts.filter((draft) => draft.localId !== localId));
  }

  /** Call it when somebody else logs in: the service refuses them the files of the former user. */
  clear(): void {
    this.store.update({ draftsPerAiRequestId: new Map() });
  }

  /** Call it when a message has arrived. Files that were added meanwhile wait for the next one. */
  clearSentDrafts(chatKey: string, attachmentIds: readonly string[]): void {
    this.change(chatKey, (drafts) =>
      drafts.filter(({ attachmentId, error }) => !error && !attachmentIds.includes(attachmentId ?? '')),
    );
  }
}

const noDrafts: Drafts = [];
