// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { Table } from './Table';

function Files() {
  const [names, setNames] = useState(['a.js', 'b.js', 'c.js']);
  // Removes by name and not by index, so a repeated call for a name that is already gone removes
  // no other row.
  const remove = (name: string) => setNames(names.filter((other) => other !== name));
  return (
    <Table
      rows={names.map((name) => [
        name,
        <button key="delete" type="button" onClick={() => remove(name)}>
          Delete
        </button>,
      ])}
    />
  );
}

it('deletes one row with a double click', async () => {
  const { user } = renderWidget(<Files />);
  // The first click removes a.js. If the table reused that row's elements for b.js, the second
  // click would hit its button and delete b.js as well.
  await user.dblClick(screen.getAllByRole('button')[0]!);
  expect(screen.getAllByRole('row').map((row) => row.textContent)).toEqual(['b.jsDelete', 'c.jsDelete']);
});
