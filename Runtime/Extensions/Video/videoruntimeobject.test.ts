// @vitest-environment happy-dom
import { tryAgain } from '@runtime/input/gestures';
import { expect, test, vi } from 'vitest';
import { resourceLoaders } from '../../registry';
import { playScene } from '../../testing/playScene';
import { VideoRuntimeObject } from './videoruntimeobject';

// The bytes are never decoded, as the element below is faked too.
vi.mock('../../resources/loadFile', () => ({ loadFile: async () => new ArrayBuffer(8) }));

test('a video with sound starts in the next gesture where only those may start it, unless its scene is paused', async () => {
  const { scene } = await playScene([], []);
  const makeElement = document.createElement.bind(document);
  let isInGesture = false;
  // Gives video elements a `paused` flag that `play` and `pause` control, and reports metadata by
  // a timer once `src` is set, which lets the loader finish.
  vi.spyOn(document, 'createElement').mockImplementation((tag: string) => {
    const element = makeElement(tag);
    if (!(element instanceof HTMLVideoElement)) return element;
    let paused = true;
    Object.defineProperty(element, 'paused', { get: () => paused });
    Object.defineProperty(element, 'src', {
      set: () => setTimeout(() => element.onloadedmetadata?.(new Event(''))),
    });
    return Object.assign(element, {
      load() {},
      pause() {
        paused = true;
      },
      async play() {
        // Like a browser's autoplay rule: sound needs a gesture, a muted video doesn't.
        if (!isInGesture && !element.muted) throw new DOMException('', 'NotAllowedError');
        paused = false;
      },
    });
  });
  await resourceLoaders.get('video')!.load({ kind: 'video', name: 'intro', file: 'intro' }, 'intro');
  const makeVideo = () => {
    const video = new VideoRuntimeObject(scene, {
      name: 'Video',
      type: 'Video::VideoObject',
      content: { videoResource: 'intro' },
    });
    video.play();
    return video;
  };
  // The flag is up only during the call, so `play` must be called within the event itself to be
  // granted.
  const touch = () => {
    isInGesture = true;
    tryAgain(new Event('touchend'));
    isInGesture = false;
  };
  const [intro, muted, paused] = [makeVideo(), makeVideo(), makeVideo()];
  const getPaused = () => [intro, muted, paused].map(({ element }) => element.paused);
  // Lets the refusals of `play` be handled first.
  await Promise.resolve();
  expect(getPaused()).toEqual([true, true, true]);
  // `mute` drops the waiting attempt, and the step then starts the video without a gesture.
  muted.mute(true);
  muted.stepPreEvents();
  // Its attempt is dropped as well, but no step follows, so the touch finds nothing to start.
  paused.halt();
  touch();
  expect(getPaused()).toEqual([false, false, true]);
});
