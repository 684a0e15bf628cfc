// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { edit } from '@editor/project/edits/edit';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test } from 'vitest';
import type { SceneEditor } from '../model/SceneEditor';
import { makeVariantTarget } from '../model/SceneTarget';
import { SceneEditorContext } from '../model/useSceneEditor';
import { EventsBasedObjectVariantAreaDialog } from './EventsBasedObjectVariantAreaDialog';

// Keeps a library that is already on the global object and creates one only if there is none.
globalThis.vn ??= createCoreLibrary();

test('"Ok" keeps what an agent has changed meanwhile', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const extension = project.insertNewEventsFunctionsExtension('Kit', 0);
  const object = extension.getEventsBasedObjects().insertNew('Boat', 0);
  const variant = object.getDefaultVariant();
  variant.setAreaMaxX(100);
  const target = makeVariantTarget(project, extension, object, variant);
  // The target is enough here: the dialog reads `measurer` too, but uses it just when "Fit to
  // content" is clicked, which this test doesn't do.
  const editor = { target } as SceneEditor;
  const { user } = renderWidget(
    <SceneEditorContext value={editor}>
      <EventsBasedObjectVariantAreaDialog onClose={() => {}} />
    </SceneEditorContext>,
  );
  await user.clear(screen.getByLabelText('Left bound'));
  await user.paste('-20');
  const change = () => {
    variant.setAreaMaxX(300);
    object.markAsRenderedIn3D(true);
  };
  // `act` lets React finish rendering the edit before the next line looks at the field.
  act(() => edit({ kind: 'properties', place: target }, change, { origin: 'tool' }));
  expect(screen.getByLabelText('Right bound')).toHaveProperty('value', '300');
  await user.click(screen.getByRole('button', { name: 'Ok' }));
  // The -20 was typed in the dialog, while 300 and `true` come from the edit. Had the dialog saved
  // the values it opened with, the right bound would be back at 100.
  expect([variant.getAreaMinX(), variant.getAreaMaxX(), object.isRenderedIn3D()]).toEqual([-20, 300, true]);
});
