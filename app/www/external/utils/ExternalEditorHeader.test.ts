// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createExternalEditorHeader } from './ExternalEditorHeader';

test('an existing resource is overwritten under its own name, or saved again under another', () => {
  const parentElement = document.createElement('div');
  const header = createExternalEditorHeader({
    parentElement,
    name: 'Hero',
    onSaveChanges: () => {},
    onCancelChanges: () => {},
  });
  const choice = parentElement.querySelector('select')!;
  const field = parentElement.querySelector('input')!;
  const choose = (value: string) => {
    choice.value = value;
    choice.dispatchEvent(new Event('change'));
  };
  // Nothing exists yet that could be overwritten, so the choice is locked on "new" and the name is
  // free to edit.
  expect([choice.value, choice.disabled, field.disabled]).toEqual(['new', true, false]);

  header.setOverwriteExistingResource();
  expect([choice.value, choice.disabled, field.disabled]).toEqual(['overwrite', false, true]);
  choose('new');
  field.value = 'Knight';
  // Setting a value from code fires no event, so the test has to dispatch the one that the header
  // listens to.
  field.dispatchEvent(new Event('input'));
  expect(header.state).toEqual({ name: 'Knight', isOverwritingExistingResource: false });
  // Going back drops the typed "Knight": the state and the field both return to "Hero".
  choose('overwrite');
  expect(header.state).toEqual({ name: 'Hero', isOverwritingExistingResource: true });
  expect(field.value).toBe('Hero');

  // What is used elsewhere is only overwritten when the user says so.
  header.setOverwriteExistingResource({ isShared: true });
  // The choice is unlocked here, unlike at the start, but it stands on "new" until the user
  // changes it.
  expect([choice.value, choice.disabled, header.state.isOverwritingExistingResource]).toEqual([
    'new',
    false,
    false,
  ]);
});
