// @vitest-environment happy-dom
import { edit } from '@editor/project/edits/edit';
import { makeVariables, readVariables } from '@editor/variables/testing/plainVariables';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test } from 'vitest';
import { SceneEditorContext } from '../../../model/useSceneEditor';
import { makeTestEditor } from '../../../testing/makeTestEditor';
import { CompactObjectGroupPropertiesEditor } from './ObjectGroupPropertiesEditor';

// Guards the rule that the panel's copy of the common variables is rebuilt when a tool changes the
// members; an outdated copy would overwrite the tool's value.
test("a change of the group's array keeps what an agent has put into it", async () => {
  const { editor, project, layout } = makeTestEditor();
  const objects = layout.getObjects();
  const group = objects.getObjectGroups().insertNew('Things', 0);
  // Both members start with Items holding [1], so the array is common to them and appears in the
  // group's list.
  const members = ['Crate', 'Tree'].map((name) => {
    group.addObject(name);
    return makeVariables({ Items: [1] }, objects.getObject(name).getVariables());
  });
  const { user } = renderWidget(
    <WorkbenchContext value={{ extensions: {} } as Workbench}>
      <SceneEditorContext value={editor}>
        <CompactObjectGroupPropertiesEditor group={group} />
      </SceneEditorContext>
    </WorkbenchContext>,
  );
  // The edits come after the first render, when the panel already holds its copy with [1]. The
  // tool origin is what makes a variables edit count as a change from elsewhere.
  act(() => {
    for (const variables of members)
      edit(
        { kind: 'variables', place: { project, layout }, variables },
        () => variables.get('Items').pushNew().setValue(2),
        { origin: 'tool' },
      );
  });
  await user.click(screen.getByRole('button', { name: 'Add child' }));
  // The tool's 2 survives, and the click appends an empty string to both objects.
  expect(members.map(readVariables)).toEqual([{ Items: [1, 2, ''] }, { Items: [1, 2, ''] }]);
});
