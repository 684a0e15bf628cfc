// @vitest-environment happy-dom

import { edit, refactorWithList } from '@editor/project/edits/edit';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { removeUnusedResources } from '@editor/resources/resourceEdits';
import { renderHook } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { callTool, makeToolProject } from '../testing/callTool';

// Two resources are held only by unfinished edits: `old.png` by the state that the dialog would
// restore, `new.mp3` by an action that isn't in the event yet. Both a requested deletion and the
// removal of unused resources must spare them.
it('deletes nothing that an open dialog may still put into the project', async () => {
  const project = makeToolProject();
  const place = { project, layout: project.getLayout('Level') };
  const resources = project.getResourcesManager();
  for (const [name, resource] of [
    ['old.png', new vn.ImageResource()],
    ['unused.png', new vn.ImageResource()],
    ['new.mp3', new vn.AudioResource()],
  ] as const) {
    resource.setName(name);
    resources.addResource(resource);
  }

  const wall = place.layout.objects.insertNewObject(project, 'TiledSpriteObject::TiledSprite', 'Wall', 0);
  const configuration = vn.asTiledSpriteConfiguration(wall.getConfiguration());
  configuration.setTexture('old.png');
  const target = { kind: 'objects', place, object: wall } as const;
  // The mounted hook plays the open dialog, so it has to run before the texture is cleared and
  // stay mounted until the test is over.
  const { unmount } = renderHook(() =>
    useSerializableObjectCancelableEditor({ serializableObject: wall, targets: [target], onCancel() {} }),
  );
  onTestFinished(unmount);
  // From here on, the wall itself no longer refers to `old.png`.
  edit(target, () => configuration.setTexture(''));

  const event = place.layout.events.insertNewEvent(project, 'BuiltinCommonInstructions::Standard', 0);
  const action = new vn.Instruction();
  action.setType('PlaySound');
  action.setParametersCount(2);
  action.setParameter(1, 'new.mp3');
  // The action is never inserted into `event.actions`; registering it with that list is what makes
  // its parameter count as a use.
  onTestFinished(refactorWithList(action, event.actions!));

  const changed_resources = ['old.png', 'new.mp3'].map((resource_name) => ({
    resource_name,
    delete_this_resource: true,
  }));
  const { warnings } = await callTool(project, 'change_project_properties_resources', { changed_resources });
  expect(warnings.match(/NOT deleted/g)).toHaveLength(2);
  expect(warnings).not.toContain('\0');
  // This must still remove `unused.png`, or the expectation below would also hold for a removal
  // that does nothing.
  removeUnusedResources(project, ['image', 'audio']);
  expect(resources.getAllResourceNames().toJSArray()).toEqual(['old.png', 'new.mp3']);
});
