/*
 * Tests the tool change_gameplay_tests through callTool, on a project that holds the tests A, B
 * and C. The first test mixes valid and refused changes, and checks the messages, the result flags
 * and the removal notification. The table of cases then checks that malformed arguments are
 * refused as a whole, by comparing the serialized project before and after the call.
 */
import { subscribeToRemovals } from '@editor/project/edits/edit';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { expect, it, vi } from 'vitest';
import { callTool, makeToolProject } from '../testing/callTool';

const scope = { type: 'project' };
const set = (test_name: string, property_name: string, new_value: unknown) => ({
  test_name,
  changed_properties: [{ property_name, new_value }],
});

function makeProject() {
  const project = makeToolProject();
  // The index passed on insertion gives the order A, B, C, on which the positions expected below
  // depend.
  for (const [index, name] of ['A', 'B', 'C'].entries()) project.getTests().insertNewTest(name, index);
  return project;
}

it('applies the valid changes, and reports the others', async () => {
  const onRemoval = vi.fn();
  const stop = subscribeToRemovals(onRemoval);
  // Each change sees the result of those before it. A goes to the end (99 is clamped to 2), B is
  // deleted, and C becomes "Jumps" once trimmed, which leaves the list "Jumps", "A" that the last
  // message quotes.
  const changes = [
    set('A', 'name', 'B'),
    set('A', 'index', '99'),
    { test_name: 'B', delete_this_test: true, changed_properties: null },
    set('C', 'name', ' Jumps '),
    set('Nope', 'description', ''),
  ];
  const result = await callTool(makeProject(), 'change_gameplay_tests', { scope, changes });
  stop();
  expect(result.message.split('\n')).toEqual([
    'Cannot rename "A" to "B": a test with this name already exists in the project.',
    'Moved "A" to index 2.',
    'Deleted the test "B".',
    'Renamed "C" to "Jumps".',
    'Unknown test "Nope" in the project. Existing tests: "Jumps", "A".',
  ]);
  // One refused change is enough to make the call unsuccessful, while the flag still tells that
  // others were applied.
  expect(result).toMatchObject({ success: false, didModifyProject: true });
  // Only the deletion notifies a removal, in one call with one item; the move and the rename must
  // not.
  expect(onRemoval.mock.calls).toMatchObject([[[{ kind: 'gameplay-test', name: 'B' }], {}]]);
});

/**
 * Valid by itself, so that a refusal below comes from the rest of the arguments.
 */
const changes = [set('A', 'name', 'Z')];
it.each([
  [{ changes }, 'Missing `scope`: pass { type: "project" | "extension", ...name fields }'],
  [
    { scene_name: 'Level', changes },
    '`scope.type` "scene" is not accepted here: use one of "project", "extension".',
  ],
  [{ scope, scene_name: 'Level', changes }, 'Both scene_name and scope were given and they disagree'],
  [{ scope: { type: 'extension' }, changes }, '`scope` of type "extension" requires `extension_name`.'],
  [{ scope: { type: 'extension', extension_name: 'X' }, changes }, 'the extension "X" does not exist'],
  [{ scope, changes: [] }, 'Missing or empty `changes` array'],
  [{ scope, change: changes }, 'Unknown argument: `change` (did you mean `changes`?)'],
  [
    { scope, changes: [...changes, set('B', 'index', 1)] },
    'argument: changes[1].changed_properties[0].new_value',
  ],
  [
    { scope, changes: [{ test_name: 'A', delete_this_test: 'yes' }] },
    'Invalid `changes[0].delete_this_test`: pass a value of type boolean, not "yes".',
  ],
  [[1], 'The arguments must be an object'],
])('refuses %j and changes nothing', async (args, message) => {
  const project = makeProject();
  const before = serializeToJSON(project);
  const result = await callTool(project, 'change_gameplay_tests', args);
  expect(result).toEqual({
    success: false,
    message: expect.stringContaining(message),
    didModifyProject: false,
  });
  expect(serializeToJSON(project)).toBe(before);
});
