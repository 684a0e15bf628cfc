/*
 * Checks the types that getIteratorTypes reports for a loop's value and key, with the variables of
 * a layout loaded from plain records. Paths are looked up through the containers of project and
 * layout.
 */
import '@editor/instructions/testing/loadCore';
import { expect, test } from 'vitest';
import { unserializeFromJSObject } from './serialization/serialization';
import { getIteratorTypes } from './variables';

test('a loop stores names of children as texts, and positions as numbers', () => {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  const names = { name: 'Names', type: 'array', children: [{ type: 'string', value: 'Ada' }] };
  unserializeFromJSObject(layout.getVariables(), [
    { name: 'Prices', type: 'structure', children: [{ name: 'Pear', type: 'number', value: 2 }] },
    names,
    { name: 'Game', type: 'structure', children: [names] },
  ]);
  const variables = vn.ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(
    project,
    layout,
  ).getVariablesContainersList();
  const { Number: number, String: string } = vn.Variable;
  expect(getIteratorTypes('Prices', variables)).toEqual({ value: number, key: string });
  // The dotted path finds Game first, then its child by name, and ends at an equal array.
  for (const iterable of ['Names', 'Game.Names'])
    expect(getIteratorTypes(iterable, variables)).toEqual({ value: string, key: number });
  // Without a dot the whole text is one root name, which no container has, so the defaults apply.
  expect(getIteratorTypes('Unknown["child"]', variables)).toEqual({ value: number, key: string });
});
