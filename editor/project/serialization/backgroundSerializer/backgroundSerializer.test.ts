import { createCoreLibrary } from '@core/initialize';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { answerRequest } from './answerRequest';
import { BackgroundSerializer, type SerializerWorker } from './BackgroundSerializer';
import type { SerializationRequest } from './messages';

const library = createCoreLibrary();
beforeEach(() => {
  globalThis.vn = library;
  vi.spyOn(console, 'info').mockReturnValue();
});

function makeProject() {
  const project = new library.Project();
  project.setName('Ünïcode 名前');
  project.insertNewLayout('Scene', 0);
  return project;
}

/** A worker that runs in this thread. */
class LocalWorker implements SerializerWorker {
  onmessage: SerializerWorker['onmessage'] = null;
  onerror: SerializerWorker['onerror'] = null;
  terminate() {}
  async postMessage(request: SerializationRequest) {
    const data = await answerRequest(request, async () => library);
    if (data) this.onmessage?.(new MessageEvent('message', { data }));
  }
}

it('returns the same JSON as the page would', async () => {
  const project = makeProject();
  const element = new library.SerializerElement();
  project.serializeTo(element);
  const expected = library.Serializer.toJSON(element);

  const serializer = new BackgroundSerializer(() => new LocalWorker());
  const [text, record] = await Promise.all([
    serializer.serialize(project, 'SERIALIZE_TO_JSON'),
    serializer.serialize(project, 'SERIALIZE_TO_JS_OBJECT'),
  ]);
  expect(text).toBe(expected);
  expect(record).toEqual(JSON.parse(expected));
});

it('rejects pending saves when the worker crashes, and starts a new one', async () => {
  const silent = new LocalWorker();
  const ask = vi.spyOn(silent, 'postMessage').mockResolvedValue();
  const workers = [silent, new LocalWorker()];
  const serializer = new BackgroundSerializer(() => workers.shift()!);
  vi.spyOn(console, 'error').mockReturnValue();
  const saves = [1, 2].map(() => serializer.serialize(makeProject(), 'SERIALIZE_TO_JSON'));
  await expect.poll(() => ask).toHaveBeenCalledTimes(2);
  silent.onerror?.({ message: 'out of memory' } as ErrorEvent);
  for (const save of saves) await expect(save).rejects.toThrow('out of memory');
  await expect(serializer.serialize(makeProject(), 'SERIALIZE_TO_JSON')).resolves.toContain('Scene');
});

describe('The worker', () => {
  const request = { requestId: 7, versionWithHash: '' };

  it.each([[], [1, 2, 3, 4, 5]])('says that it cannot read a damaged snapshot', async (...bytes) => {
    const binary = new Uint8Array(bytes);
    const reply = await answerRequest({ ...request, type: 'SERIALIZE_TO_JSON', binary }, async () => library);
    expect(reply).toEqual({
      type: 'ERROR',
      requestId: 7,
      message: 'Failed to deserialize binary snapshot.',
    });
  });

  it('ignores unknown requests', async () => {
    const unknown = { ...request, type: 'PAUSE' as 'SERIALIZE_TO_JSON', binary: new Uint8Array() };
    expect(await answerRequest(unknown, async () => library)).toBeNull();
  });
});
