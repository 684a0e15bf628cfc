import { expect, test } from 'vitest';
import { DocumentStore } from './DocumentStore';

test('edits are undone and redone, typing as one step', () => {
  const store = new DocumentStore('');
  for (const typed of ['H', 'He', 'Her']) store.edit(typed, 'name');
  store.edit('Hero');
  const shown: string[] = [];
  const step = (move: () => void) => {
    move();
    shown.push(store.get());
  };
  step(() => store.undo());
  step(() => store.undo());
  step(() => store.undo());
  step(() => store.redo());
  expect(shown).toEqual(['Her', '', '', 'Her']);

  // Typing on after undoing is an edit of its own, and what was undone is gone.
  store.edit('Herb', 'name');
  expect(store.canRedo()).toBe(false);
  step(() => store.undo());
  expect(shown.at(-1)).toBe('Her');
});

test('no more is kept than the document allows', () => {
  const store = new DocumentStore(0, () => 2);
  for (const number of [1, 2, 3]) store.edit(number);
  for (let step = 0; step < 5; step++) store.undo();
  expect(store.get()).toBe(1);
  expect(store.canUndo()).toBe(false);
});
