/*
 * Checks the inspectors' edits and lookups without a game. Edits run against small hand-written
 * data, and the calls they would make are recorded as text. Instances are looked up by id in dumps
 * merged from pieces, as their place in the list changes.
 */
import { expect, test, vi } from 'vitest';
import { mergeDumpedInstances } from './dump';
import { applyObjectEdit, applySceneEdit } from './fields';
import { findInspector, getInspectorDescriptions } from './inspectorDescriptions';
import type { JsonEdit } from './JsonTree';
import { applyVariableEdit, toDisplayedVariables } from './variables';

const flag = { _type: 'boolean', _bool: true };
/**
 * Save holds an array inside a structure to test nested paths. Its child is itself named value, to
 * show that a child's name is not confused with the value keys of the display. Deep has a text
 * where its children would be.
 */
const container = {
  _variables: {
    items: {
      Score: { _type: 'number', _value: 1 },
      Save: { _type: 'structure', _children: { value: { _type: 'array', _childrenArray: [flag, flag] } } },
      Deep: { _type: 'structure', _children: '[Max depth reached]' },
    },
  },
};

type OnCall = Parameters<typeof applySceneEdit>[1];
const editors = {
  variables: (edit: JsonEdit, onCall: OnCall) => applyVariableEdit(container, edit, onCall),
  object: (edit: JsonEdit, onCall: OnCall) => applyObjectEdit({ _z: 0 }, edit, onCall),
  scene: applySceneEdit,
};

test.each<[keyof typeof editors, string, unknown, string]>([
  ['variables', 'Score/value', '12px', '_variables.items.Score.setValue(12)'],
  ['variables', 'Score/value', 'abc', 'refused'],
  ['variables', 'Score/type', 'string', '_variables.items.Score.castTo(string)'],
  ['variables', 'Score/type', 'number', 'nothing'],
  ['variables', 'Score/type', 'list', 'refused'],
  [
    'variables',
    'Save/value/value/value/1/value',
    'FALSE',
    '_variables.items.Save._children.value._childrenArray.1.setValue(false)',
  ],
  ['variables', 'Deep/value', 'x', 'refused'],
  ['variables', 'Gone/value', 1, 'refused'],
  ['object', 'Rotation around Z axis (Angle)', '45', 'setAngle(45)'],
  ['object', 'X position', 'left', 'refused'],
  ['scene', 'Time scale', 2, '_timeManager.setTimeScale(2)'],
  ['scene', 'Layers//Time scale', 2, '_layers.items..setTimeScale(2)'],
  ['scene', 'Layers/UI/Layer is hidden', true, '_layers.items.UI.show(false)'],
  ['scene', 'Actions waiting to be finished', 0, 'refused'],
])('%s: setting %s to %s', (editor, keys, value, expected) => {
  // A refused variable edit logs its reason, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The last piece is the edited key and the rest is the path to it: Score/value gives the key
  // value and the path [Score].
  const path = keys.split('/');
  let outcome: string | undefined;
  const isAccepted = editors[editor]({ key: path.pop()!, path, value }, (method, args) => {
    outcome = `${method.join('.')}(${args})`;
  });
  // A recorded call wins over the returned flag. Without a call, true reads as nothing, as when
  // Score is given the type it already has, and false reads as refused.
  expect(outcome ?? (isAccepted ? 'nothing' : 'refused')).toBe(expected);
});

test('what the game left out of a variable is said to be too deep', () => {
  expect(toDisplayedVariables(container)['Deep']).toEqual({
    type: 'structure',
    value: expect.stringContaining('Too deeply nested'),
  });
});

test('the chosen instance is found again when its place in the list changes', () => {
  const describe = (...pieces: unknown[][]) => {
    const dump = { _sceneStack: { _stack: [{ _name: 'Level', _instances: { items: { Coin: [] } } }] } };
    mergeDumpedInstances(
      dump,
      pieces.map((instances) => ({ sceneIndex: 0, objectName: 'Coin', instances })),
    );
    return getInspectorDescriptions(dump);
  };
  const id = 'scenes/0/instances/Coin/#12/';
  // The null keeps its place in the list, so the instance with id 12 sits at index 2 here and at 0
  // in the next dump.
  expect(findInspector(describe([{ id: 1 }, null], [{ id: 12 }]), id)?.path.at(-1)).toBe('2');
  expect(findInspector(describe([{ id: 12 }]), id)?.path.at(-1)).toBe('0');
  // Once id 12 is gone, the object that held it is not returned in its place.
  expect(findInspector(describe([{ id: 1 }]), id)).toBeUndefined();
});
