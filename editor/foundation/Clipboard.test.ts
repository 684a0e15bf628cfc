/*
 * Tests the clipboard against a fake system clipboard, which holds one string and counts how often
 * it is read. The tested module caches a read until the current task is over, so text from outside
 * has to arrive through `copyElsewhere`, which waits first.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { Clipboard } from './Clipboard';

/**
 * Hoisted together with the mock, because the clipboard module asks for its system clipboard as
 * soon as it is imported.
 */
const system = vi.hoisted(() => ({ text: '', readCount: 0 }));
vi.mock('./optionalRequire', () => ({
  optionalRequire: () => ({
    readText() {
      system.readCount++;
      return system.text;
    },
    writeText: (text: string) => {
      system.text = text;
    },
  }),
}));

/** Another program can only do so between two tasks of the page. */
async function copyElsewhere(text: string): Promise<void> {
  // The timer that clears the cache was set earlier with the same delay, so it runs before this
  // one.
  await new Promise((resolve) => setTimeout(resolve));
  system.text = text;
}

beforeEach(() => copyElsewhere(''));

it('returns content only for the kind that was copied', () => {
  Clipboard.set('ObjectFolderOrObjects', { items: [1] });
  expect(Clipboard.get('ObjectFolderOrObjects')).toEqual({ items: [1] });
  expect([Clipboard.has('Object'), Clipboard.get('Object')]).toEqual([false, null]);

  // Content that embeds copied text of another kind is not of that kind.
  const { text } = system;
  // The other kind's marker is now further back, inside the content, and `has` only looks at one
  // fixed position.
  Clipboard.set('Variables', text);
  expect(Clipboard.has('ObjectFolderOrObjects')).toBe(false);
  expect(Clipboard.get('Variables')).toBe(text);
});

it('is read once for a menu, and again for the next one', async () => {
  Clipboard.set('Variables', 1);
  // `set` has cleared the cache, so the first of the three calls below reads the system and the
  // other two don't.
  system.readCount = 0;
  expect([Clipboard.has('Object'), Clipboard.has('Variables'), Clipboard.get('Variables')]).toEqual([
    false,
    true,
    1,
  ]);
  expect([system.readCount, Clipboard.isOwn()]).toEqual([1, true]);
  await copyElsewhere('some text');
  expect([Clipboard.has('Variables'), Clipboard.isOwn()]).toEqual([false, false]);
});

it('finds nothing in what other programs copied', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  await copyElsewhere('some text');
  expect(Clipboard.get('Variables')).toBeNull();
  expect(warn).not.toHaveBeenCalled();
  Clipboard.set('Variables', []);
  // Without its last brace the text still starts with the right marker, so it gets as far as the
  // JSON parser and fails there.
  await copyElsewhere(system.text.slice(0, -1));
  expect(Clipboard.get('Variables')).toBeNull();
  expect(warn).toHaveBeenCalledWith('The clipboard content is not valid JSON');
});
