// @vitest-environment happy-dom
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { loadStoredPreferences } from '@foundation/preferences/storedPreferences';
import { fireEvent, screen, within } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { beforeEach, expect, test } from 'vitest';
import { declaredPreferences } from '../state/declaredPreferences';
import { PreferencesDialog } from './PreferencesDialog';
import { buildShortcutsListAreas } from './shortcutsListAreas';

// What one test stores would otherwise be the starting point of the next.
beforeEach(() => localStorage.clear());

const open = () =>
  renderWidget(
    <PreferencesProvider>
      <PreferencesDialog onClose={() => {}} />
    </PreferencesProvider>,
  );
/**
 * Sets the whole text in one change event instead of typing it letter by letter.
 */
const search = (value: string) =>
  fireEvent.change(screen.getByPlaceholderText(/Search a setting/), { target: { value } });
/**
 * Depends on the ids of row labels ending in `-label`. The labels come in document order, so
 * comparisons check the order as well.
 */
const getRowLabels = () => [...document.querySelectorAll('[id$="-label"]')].map((label) => label.textContent);

// Nothing is confirmed or closed before the stored values are read. The option "300%" has to
// arrive as the number 3, not as text.
test('controls store their preference at once, with its type', async () => {
  const { user } = open();
  await user.selectOptions(screen.getByLabelText('Indent Scale in Events Sheet'), '300%');
  await user.click(screen.getByText('Auto-save project on preview'));
  await user.click(screen.getByLabelText(/Display save reminder/));
  expect(loadStoredPreferences()).toMatchObject({
    eventsSheetIndentScale: 3,
    autosaveOnPreview: false,
    displaySaveReminder: { activated: false },
  });
});

test('what the subsystems declare has a row', () => {
  open();
  // A control without `isShown` counts as shown. Comparing the list itself with an empty one makes
  // a failure name the declarations that have no row.
  const missing = declaredPreferences.filter(
    ({ control }) =>
      control &&
      (control.isShown?.() ?? true) &&
      !document.getElementById(`preferences-setting-${control.id}`),
  );
  expect(missing).toEqual([]);
});

// The expected labels are the complete result: one row too many fails as well. The first case also
// checks that upper and lower case don't matter.
test.each([
  ['ui theme', ['UI Theme']],
  ['DIALOGS', ['Dialog backdrop click behavior']],
  ['inverted', ['Toggle inverted condition']],
  ['Auto download', []],
])('searching for "%s"', (text, labels) => {
  open();
  search(text);
  expect(getRowLabels()).toEqual(labels);
});

test('a shortcut is recorded, shows what it clashes with, and is reset', async () => {
  const { user } = open();
  search('inverted');
  // The shortcut displayed in the row is what opens the recording dialog.
  await user.click(screen.getByText('J'));
  const dialog = screen.getByRole('dialog', { name: 'Set shortcut' });
  const setButton = within(dialog).getByRole<HTMLButtonElement>('button', { name: 'Set shortcut' });
  // Shift alone is not a complete shortcut, so the button must stay disabled.
  fireEvent.keyDown(dialog, { keyCode: 16, shiftKey: true });
  expect(setButton.disabled).toBe(true);
  fireEvent.keyDown(dialog, { keyCode: 83, ctrlKey: true });
  // Releasing Ctrl must not clear what was recorded, or the button would be disabled again.
  fireEvent.keyUp(dialog, { keyCode: 17 });
  await user.click(setButton);
  expect(loadStoredPreferences()?.userShortcutMap).toEqual({ TOGGLE_CONDITION_INVERTED: 'CmdOrCtrl+KeyS' });
  expect(screen.getByLabelText('This shortcut is also used by: Save project')).toBeTruthy();

  await user.click(screen.getByLabelText('Reset to default'));
  // Resetting removes the command's entry instead of storing the default in it.
  expect(loadStoredPreferences()?.userShortcutMap).toEqual({});
});

test('no default shortcuts clash, although the in-game editor reuses single keys', () => {
  // An empty map means no user shortcuts, so the rows hold the defaults. A failure lists the rows
  // that clash.
  const rows = buildShortcutsListAreas({}).flatMap((area) => area.rows);
  expect(rows.filter(({ clashingCommands }) => clashingCommands.length > 0)).toEqual([]);
});
