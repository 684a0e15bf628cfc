// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { ChoicesEditor } from './selectors';

const speeds = ['Slow', 'Fast', 'Faster'].map((value) => ({ value, label: '' }));

/**
 * Keeps the choices in state, so the second click of a double click meets the list as rendered
 * after the first.
 */
function SpeedsEditor() {
  const [choices, setChoices] = useState(speeds);
  return <ChoicesEditor choices={choices} setChoices={setChoices} isNumber={false} hideLabels />;
}

// If the second click reached the row that moved up, 'Fast' would go too and only 'Faster' would
// be left.
it('deletes one option with a double click', async () => {
  const { user } = renderWidget(<SpeedsEditor />);
  await user.dblClick(screen.getAllByRole('button', { name: 'Delete option' })[0]!);
  const fields = screen.getAllByRole<HTMLInputElement>('textbox');
  expect(fields.map(({ value }) => value)).toEqual(['Fast', 'Faster']);
});
