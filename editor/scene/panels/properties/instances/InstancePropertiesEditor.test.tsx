// @vitest-environment happy-dom
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { SceneEditorContext } from '../../../model/useSceneEditor';
import { makeTestEditor } from '../../../testing/makeTestEditor';
import { InstancePropertiesEditor } from './InstancePropertiesEditor';

test('a slip that is corrected while typing leaves no undo step of its own', async () => {
  const { editor, instances } = makeTestEditor([{ x: 500 }]);
  const { user, container } = renderWidget(
    <SceneEditorContext value={editor}>
      <InstancePropertiesEditor instances={instances} />
    </SceneEditorContext>,
  );
  const field = container.querySelector<HTMLInputElement>('#X')!;
  const now = vi.spyOn(Date, 'now');
  // Each call moves the clock five seconds on from the last mocked time, so the pieces can't be
  // taken as one step for being typed close together.
  const type = async (text: string) => {
    now.mockReturnValue(Date.now() + 5000);
    await user.type(field, text);
  };
  await user.clear(field);
  await type('6oo');
  await type('{Backspace}{Backspace}00{Enter}');
  // Enter has closed the step that led from 500 to 600. This digit opens a second one, giving
  // 6001, so two undos are expected to empty the history.
  await type('1');
  expect(instances[0].x).toBe(6001);
  editor.undo();
  expect(instances[0].x).toBe(600);
  editor.undo();
  expect([instances[0].x, editor.canUndo()]).toEqual([500, false]);
});
