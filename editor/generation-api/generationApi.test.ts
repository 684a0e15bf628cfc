/*
 * Exercises how content for the AI gets to the generation service: cached text uploads,
 * attachments with their drafts, and the size rule for image copies. The tests share one set of
 * test services and the module-level caches, so the request counts in the first test add up from
 * step to step. The last two tests work on local objects and need no service.
 */
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, vi } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { AiAttachmentDrafts, getAiAttachmentFile, uploadAiAttachment } from './attachments';
import { getVisionCopySize } from './makeVisionCopy';
import { uploadAiUserContent } from './uploadAiUserContent';

const services = await startTestServices();

it('uploads a long text once for each user, and sends a short one as it is', async () => {
  const [ada, ben] = [await signIn(services, people.ada), await signIn(services, people.ben)];
  const countRequests = () =>
    services.calls.filter(({ endpoint }) => endpoint.endsWith('create-presigned-urls')).length;
  const upload = (session: typeof ada, simplifiedProjectJson: string | null) =>
    uploadAiUserContent(session, { simplifiedProjectJson, projectSpecificExtensionsSummaryJson: null });
  // The project cache starts at 10,000 characters: 9999 stays inline, and exactly 10,000 is
  // uploaded.
  const [short, long] = ['x'.repeat(9999), 'x'.repeat(10_000)];

  expect(await upload(ada, short)).toMatchObject({
    gameProjectJson: short,
    gameProjectJsonUserRelativeKey: null,
  });
  expect(countRequests()).toBe(0);
  const { gameProjectJson, gameProjectJsonUserRelativeKey: key } = await upload(ada, long);
  expect(gameProjectJson).toBeNull();
  expect(services.state.aiUserContents.get(key!)?.content?.toString()).toBe(long);
  expect((await upload(ada, long)).gameProjectJsonUserRelativeKey).toBe(key);
  expect(countRequests()).toBe(1);
  // Cache entries are kept by user and hash, so the same text from Ben makes the second request.
  expect((await upload(ben, long)).gameProjectJsonUserRelativeKey).not.toBe(key);

  // Faking just the date leaves real timers running for the requests. An entry aged exactly 30
  // minutes already counts as stale, so Ada's text makes the third request.
  vi.useFakeTimers({ now: Date.now() + 30 * 60_000, toFake: ['Date'] });
  await upload(ada, long);
  vi.useRealTimers();
  expect(countRequests()).toBe(3);
});

it('keeps an attached file at hand, and uploads it', async () => {
  const file = new File(['notes'], 'notes.txt', { type: 'text/plain' });
  const id = await uploadAiAttachment(await signIn(services, people.ada), file);
  expect(getAiAttachmentFile(id)).toBe(file);
  expect(services.state.aiUserContents.get(id)?.content?.toString()).toBe('notes');
});

it('says why a file is not attached', async () => {
  // Overriding the size avoids allocating 15 MB.
  const makeFile = (size: number) => Object.defineProperty(new File([], 'a'), 'size', { value: size });
  let isSignedIn = true;
  const drafts = new AiAttachmentDrafts(() => (isSignedIn ? async () => 'id' : null));
  const show = (key: string) => drafts.getDrafts(key).map(({ error, status }) => error ?? status);
  drafts.addFiles('a', [makeFile(0), makeFile(15_000_001), makeFile(15_000_000)]);
  expect(show('a')).toEqual(['empty', 'too-large', 'uploading']);
  // Of the three drafts so far only the one without an error counts. Nine of these ten files
  // therefore fit, and the last is refused.
  drafts.addFiles(
    'a',
    Array.from({ length: 10 }, () => makeFile(1)),
  );
  expect(show('a').slice(-2)).toEqual(['uploading', 'too-many']);
  await expect.poll(() => show('a')).not.toContain('uploading');
  // Index 2 is the finished 15,000,000 byte file. Without it nine valid drafts remain, so one more
  // fits. That one has no id yet when the sent drafts are cleared, and so it alone survives.
  drafts.removeDraft('a', drafts.getDrafts('a')[2]!.localId);
  drafts.addFiles('a', [makeFile(1)]);
  drafts.clearSentDrafts('a', ['id']);
  expect(show('a')).toEqual(['uploading']);
  isSignedIn = false;
  drafts.addFiles('b', [makeFile(0)]);
  expect(show('b')).toEqual(['not-authenticated']);
});

// In the second row the scale is 1568/1569, which turns 1000 into 999.36, rounded to 999.
it.each([
  ['image/png', 900_000, 1568, 1000, null],
  ['image/png', 900_000, 1569, 1000, { width: 1568, height: 999 }],
  ['image/jpeg', 1_000_000, 800, 600, { width: 800, height: 600 }],
  ['image/svg+xml', 500, 20, 10, { width: 20, height: 10 }],
  ['image/svg+xml', 500, 0, 0, null],
])('the copy of an %s of %i bytes and %ix%i pixels is %j', (type, size, width, height, copy) => {
  expect(getVisionCopySize({ type, size }, { width, height })).toEqual(copy);
});
