// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { edit } from './edit';
import { useSerializableObjectCancelableEditor } from './useCancelableEditor';

globalThis.vn = createCoreLibrary();

test('Cancel takes back what the user did in the dialog, and not what an agent did before that', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layer = project.insertNewLayout('Shore', 0).getLayers().getLayerAt(0);
  const target = { kind: 'layers', place: { project }, layer } as const;
  const { result: dialog } = renderHook(() =>
    useSerializableObjectCancelableEditor({ serializableObject: layer, targets: [target], onCancel() {} }),
  );
  edit(target, () => layer.setVisibility(false), { origin: 'tool' });
  edit(target, () => layer.setCamera3DFieldOfView(80));
  await dialog.current.discardChanges();
  expect([layer.getVisibility(), layer.getCamera3DFieldOfView()]).toEqual([false, 45]);
});
