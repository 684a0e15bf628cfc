// @vitest-environment happy-dom
import { unloadProjectEventsFunctionsExtension } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { renderHook } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { callTool, makeToolProject, levelScope as scope } from '../../testing/callTool';

// Covers a dialog opened on an object before a change to its custom behavior gives that object a
// new requirement. Cancelling must not bring back an object that lacks the required behavior.
test('Cancel leaves an object the behavior that one of its own has come to need', async () => {
  const project = makeToolProject();
  onTestFinished(() => unloadProjectEventsFunctionsExtension(project, 'Kit'));
  const jumper = { extension_name: 'Kit', custom_behavior_name: 'Jumper' };
  const behavior_type = 'PlatformBehavior::PlatformerObjectBehavior';
  await callTool(project, 'create_extension', { extension_name: 'Kit' });
  await callTool(project, 'create_custom_behavior', jumper);
  const object = project.getLayout('Level').objects.insertNewObject(project, 'Sprite', 'Hero', 0);
  await callTool(project, 'add_behavior', { scope, object_name: 'Hero', behavior_type: 'Kit::Jumper' });

  const { result: dialog } = renderHook(() =>
    useSerializableObjectCancelableEditor({
      serializableObject: object,
      targets: [{ kind: 'objects', place: { project }, object }],
      useProjectToUnserialize: project,
      onCancel() {},
    }),
  );
  // Marks the dialog as modified, so that cancelling has something to discard.
  dialog.current.notifyOfChange();
  // A property of type "Behavior" makes each object with Jumper need a behavior of the type in
  // `extra_info`. Hero gets it while its dialog is open.
  await callTool(project, 'change_custom_behavior', {
    ...jumper,
    changed_properties: [{ property_name: 'Mover', type: 'Behavior', extra_info: behavior_type }],
  });
  // The state the dialog started from predates that requirement, so restoring it alone would lose
  // the platformer behavior.
  await dialog.current.discardChanges();
  expect(object.behaviors.map(({ type }) => type)).toContain(behavior_type);
});
