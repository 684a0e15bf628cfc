// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { describe, expect, test, vi } from 'vitest';
import { CompactPropertiesEditorByVisibility } from './compact/CompactPropertiesEditor';
import { PropertiesEditorByVisibility } from './PropertiesEditor';
import type { Schema } from './schema/PropertiesEditorField';

interface Boat {
  name: string;
  speed: number;
}

const schema: Schema<Boat> = [
  {
    name: 'Name',
    valueType: 'string',
    getValue: (boat) => boat.name,
    // Changes the boat in place, so the tests can read the result from `boats`.
    setValue: (boat, name) => Object.assign(boat, { name }),
  },
  {
    name: 'Speed',
    valueType: 'number',
    visibility: 'advanced',
    defaultValue: 1,
    getValue: (boat) => boat.speed,
    setValue: (boat, speed) => Object.assign(boat, { speed }),
  },
];

/**
 * The boats differ in both fields, so each field starts with mixed values.
 */
function show(Editor: typeof PropertiesEditorByVisibility<Boat>) {
  const boats = [
    { name: 'Gull', speed: 1 },
    { name: 'Tern', speed: 2 },
  ];
  const onModified = vi.fn();
  const { user } = renderWidget(
    <Editor schema={schema} instances={boats} onInstancesModified={onModified} />,
  );
  // Clearing also focuses the field, which is where the keys then go.
  const type = async (label: string, keys: string) => {
    await user.clear(screen.getByLabelText(label));
    await user.keyboard(keys);
  };
  return { user, type, onModified, boats, getSpeeds: () => boats.map(({ speed }) => speed) };
}

describe.each([
  ['in dialogs', PropertiesEditorByVisibility<Boat>],
  ['in panels', CompactPropertiesEditorByVisibility<Boat>],
])('%s', (_title, Editor) => {
  test('passing through fields with different values changes nothing; typing changes all', async () => {
    const { user, type, onModified, boats } = show(Editor);
    // Each click takes the focus from the field before; returning to `Name` makes `Speed` lose it
    // too.
    for (const label of ['Name', 'Speed', 'Name']) await user.click(screen.getByLabelText(label));
    expect(onModified).not.toHaveBeenCalled();
    await type('Name', 'Auk');
    // Tab leaves the field, so that a value stored on blur is included.
    await type('Speed', '50{Tab}');
    expect(boats).toEqual(Array(2).fill({ name: 'Auk', speed: 50 }));
  });

  test('only finite numbers are stored', async () => {
    const { type, getSpeeds } = show(Editor);
    // Too large for a double, this number parses to Infinity in JavaScript.
    await type('Speed', '1e999{Tab}');
    expect(getSpeeds().every(Number.isFinite)).toBe(true);
  });
});

test('an expression is evaluated on Enter or blur, and abandoned by Escape', async () => {
  const { user, type, getSpeeds } = show(CompactPropertiesEditorByVisibility<Boat>);
  await type('Speed', '2*3{Enter}');
  expect(getSpeeds()).toEqual([6, 6]);
  // Continues in the field without clearing it: "6" becomes "6.50", and the arrow adds 1.
  await user.keyboard('.50{ArrowUp}');
  expect(getSpeeds()).toEqual([7.5, 7.5]);
  // The expected 4 is the plain number stored after the first key; Escape drops the expression,
  // which would have given 12.
  await type('Speed', '4*3{Escape}');
  expect(getSpeeds()).toEqual([4, 4]);
  await type('Speed', '5-3{Tab}');
  expect(getSpeeds()).toEqual([2, 2]);
});
