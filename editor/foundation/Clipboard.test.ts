import { beforeEach, expect, it, vi } from 'vitest';
import { Clipboard } from './Clipboard';

const system = vi.hoisted(() => ({ text: '' }));
vi.mock('./optionalRequire', () => ({
  optionalRequire: () => ({
    readText: () => system.text,
    writeText: (text: string) => {
      system.text = text;
    },
  }),
}));

beforeEach(() => {
  system.text = '';
});

it('gives a content only to who asks for its kind', () => {
  Clipboard.set('ObjectFolderOrObjects', { items: [1] });
  expect(Clipboard.get('ObjectFolderOrObjects')).toEqual({ items: [1] });
  expect([Clipboard.has('Object'), Clipboard.get('Object')]).toEqual([false, null]);

  // A content that holds a copied text of another kind is none of that kind.
  const { text } = system;
  Clipboard.set('Variables', text);
  expect(Clipboard.has('ObjectFolderOrObjects')).toBe(false);
  expect(Clipboard.get('Variables')).toBe(text);
});

it('finds nothing in what other programs copied', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  system.text = 'some text';
  expect(Clipboard.get('Variables')).toBeNull();
  expect(warn).not.toHaveBeenCalled();
  Clipboard.set('Variables', []);
  system.text = system.text.slice(0, -1);
  expect(Clipboard.get('Variables')).toBeNull();
  expect(warn).toHaveBeenCalledWith('The clipboard content is not valid JSON');
});
