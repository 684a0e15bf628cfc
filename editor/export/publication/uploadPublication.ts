/*
 * Sends an archive to the platform in chunks, a few at a time, and then asks it to publish them.
 * The senders share one counter for the next chunk and one flag that stops them, while put repeats
 * single requests. The finishing request goes out only after every chunk was accepted.
 */
import { newUuid } from '@core/tables/uuid';
import { type GamePublication, publicationEndpoints } from '@editor/platform/endpoints';
import { PlatformApiError, readPlatformAnswer } from '@editor/platform/PlatformApiClient';
import type { PlatformSession } from '@editor/platform/platformSession';
import type { Check } from '@editor/services/answers';
import { t } from '@foundation/i18n';

export const mostArchiveBytes = 32 * 1024 * 1024;
const chunkSize = 512 * 1024;
const mostChunksAtOnce = 4;
/**
 * Counts the first attempt, too.
 */
const mostTries = 3;
/** In milliseconds, for one try. */
const timeLimit = 60_000;

const {
  'PUT /v1/games/:gameId/publication/:upload/:count/:index': chunkEndpoint,
  'PUT /v1/games/:gameId/publication/:upload/:count/finish': finishEndpoint,
} = publicationEndpoints;

/** Tries again when the connection breaks, or the platform has a problem of its own. */
async function put<Answer>(
  url: string,
  token: string,
  { answer }: { answer: Check<Answer> },
  body?: Blob,
  tries = mostTries,
): Promise<Answer> {
  try {
    const response = await fetch(url, {
      method: 'PUT',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/zip' },
      body,
      redirect: 'error',
      signal: AbortSignal.timeout(timeLimit),
    });
    // The await keeps a refused or unreadable answer inside this try, so that the catch block sees
    // it.
    return await readPlatformAnswer(response, answer);
  } catch (error) {
    const refusal = error instanceof PlatformApiError ? error : null;
    // A 503, a timeout or a lost connection is tried again at once; a 403 is thrown right away.
    if ((!refusal || refusal.status >= 500) && tries > 1) return put(url, token, { answer }, body, tries - 1);
    throw refusal ?? new Error(t('Upload interrupted. Check your connection and publish again.'));
  }
}

interface Upload {
  gameId: string;
  session: PlatformSession;
  archive: Blob;
  onProgress(percent: number): void;
  /** The platform has everything, and publishes it now. */
  onFinish(): void;
}

/** Replaces the published game with the one in the archive. */
export async function uploadPublication({
  gameId,
  session: { token, apiUrl },
  archive,
  onProgress,
  onFinish,
}: Upload): Promise<GamePublication> {
  // Rounds up for the last, shorter chunk: 512 KiB and one byte make 2.
  const count = Math.ceil(archive.size / chunkSize);
  // A new id for each upload keeps its chunks apart from those of earlier attempts.
  const url = `${apiUrl}/v1/games/${gameId.toLowerCase()}/publication/${newUuid()}/${count}`;
  let next = 0;
  let accepted = 0;
  let hasFailed = false;

  async function sendChunks(): Promise<void> {
    while (next < count && !hasFailed) {
      // No await lies between the check and this increment, so two senders can't take the same
      // chunk.
      const index = next++;
      await put(
        `${url}/${index}`,
        token,
        chunkEndpoint,
        archive.slice(index * chunkSize, (index + 1) * chunkSize),
      );
      accepted++;
      if (!hasFailed) onProgress(Math.floor((100 * accepted) / count));
    }
  }
  try {
    await Promise.all(Array.from({ length: Math.min(count, mostChunksAtOnce) }, sendChunks));
  } catch (error) {
    // The other senders finish the chunk they are at, but take no more and report no progress.
    hasFailed = true;
    throw error;
  }
  onFinish();
  return put(`${url}/finish`, token, finishEndpoint);
}
