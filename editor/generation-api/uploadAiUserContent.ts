/*
 * Decides for up to three texts whether they travel inside an AI request or as the key of an
 * uploaded copy. Each text is hashed and looked up in its own cache; those that are long enough
 * and not freshly uploaded get signed URLs from one request, and are then put there in parallel.
 * The result is read back from the caches, so uploads must be stored before the keys are looked
 * up. The caches live as long as the module and are shared by all calls.
 */
import { type AiProjectContent, type AiUserContentUrls, generationApi } from '@editor/services/generation';
import type { Session } from '@editor/services/makeServiceClient';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { sha256 } from '@foundation/files/hashes';
import { getAppVersionWithHash } from '@foundation/version';
import { putFile } from './putFile';

/** How long the service keeps what was uploaded, at least. */
const freshTime = 30 * 60 * 1000;

interface Upload {
  /** In milliseconds. */
  uploadedAt: number;
  /**
   * Null when the service gave no key. The text then goes inline, but still isn't uploaded again
   * while the entry is fresh.
   */
  userRelativeKey: string | null;
}

/** Remembers which texts the service has, so that a long one is sent once and then only its key. */
class UploadCache {
  /**
   * By user id and hash, so one user's key is not handed to another. A newer upload of the same
   * text replaces the entry.
   */
  private readonly uploads = new Map<string, Upload>();

  constructor(private readonly minimalLength: number) {}

  shouldUpload(userId: string, hash: string | null, content: string | null): boolean {
    if (!hash || !content || content.length < this.minimalLength) return false;
    const upload = this.uploads.get(`${userId}/${hash}`);
    return !upload || Date.now() - upload.uploadedAt >= freshTime;
  }

  storeUpload(userId: string, hash: string | null, upload: Upload): void {
    if (hash) this.uploads.set(`${userId}/${hash}`, upload);
  }

  getUserRelativeKey(userId: string, hash: string | null): string | null {
    return (hash && this.uploads.get(`${userId}/${hash}`)?.userRelativeKey) || null;
  }
}

/**
 * Minimal lengths in characters. With 0, an extensions summary is uploaded however short it is,
 * unless it is null or empty.
 */
const projectJsonUploadCache = new UploadCache(10_000);
const extensionsSummaryUploadCache = new UploadCache(0);
const eventsJsonUploadCache = new UploadCache(9_000);

export interface AiUserContent extends AiProjectContent {
  eventsJson: string | null;
  eventsJsonUserRelativeKey: string | null;
}

/** Returns each text as it is to be sent: inline if it is short, else as the key of its upload. */
export async function uploadAiUserContent(
  session: Session,
  texts: {
    simplifiedProjectJson: string | null;
    projectSpecificExtensionsSummaryJson: string | null;
    eventsJson?: string | null;
  },
): Promise<AiUserContent> {
  const { userId } = session;
  const contents = await Promise.all(
    [
      {
        name: 'gameProjectJson',
        text: texts.simplifiedProjectJson,
        cache: projectJsonUploadCache,
      } as const,
      {
        name: 'projectSpecificExtensionsSummaryJson',
        text: texts.projectSpecificExtensionsSummaryJson,
        cache: extensionsSummaryUploadCache,
      } as const,
      { name: 'eventsJson', text: texts.eventsJson ?? null, cache: eventsJsonUploadCache } as const,
    ].map(async (content) => ({ ...content, hash: content.text ? await sha256(content.text) : null })),
  );
  const missing = contents.filter(({ cache, hash, text }) => cache.shouldUpload(userId, hash, text));

  if (missing.length > 0) {
    // A text that needs no upload is reported with a null hash, even if it has one.
    const getHash = (name: (typeof contents)[number]['name']) =>
      missing.find((content) => content.name === name)?.hash ?? null;
    const body = {
      varnothVersionWithHash: getAppVersionWithHash(),
      gameProjectJsonHash: getHash('gameProjectJson'),
      projectSpecificExtensionsSummaryJsonHash: getHash('projectSpecificExtensionsSummaryJson'),
      eventsJsonHash: getHash('eventsJson'),
    };
    const urls: AiUserContentUrls = await retryIfFailed({ times: 3 }, () =>
      generationApi('POST /ai-user-content/action/create-presigned-urls', { session, body }),
    );
    // Taken before the uploads, so a slow one goes stale a little early rather than late.
    const uploadedAt = Date.now();
    // Each upload is stored as soon as it is done. If another one fails, the whole call rejects,
    // but a later call needn't repeat those that were stored.
    await Promise.all(
      missing.map(async ({ name, text, hash, cache }) => {
        // The name builds the property, such as gameProjectJsonSignedUrl. Without a URL nothing is
        // stored, so the next call asks again.
        const url = urls[`${name}SignedUrl`];
        if (!url) return;
        await retryIfFailed({ times: 3 }, () => putFile(url, text ?? '', 'application/json'));
        const userRelativeKey = urls[`${name}UserRelativeKey`] ?? null;
        cache.storeUpload(userId, hash, { uploadedAt, userRelativeKey });
      }),
    );
  }

  // The order is that of the list above, which Promise.all keeps. A text with a key is nulled, so
  // it isn't sent twice.
  const [project, extensions, events] = contents.map(({ cache, hash, text }) => {
    const key = cache.getUserRelativeKey(userId, hash);
    return { key, text: key ? null : text };
  });
  return {
    gameProjectJsonUserRelativeKey: project!.key,
    gameProjectJson: project!.text,
    projectSpecificExtensionsSummaryJsonUserRelativeKey: extensions!.key,
    projectSpecificExtensionsSummaryJson: extensions!.text,
    eventsJsonUserRelativeKey: events!.key,
    eventsJson: events!.text,
  };
}
