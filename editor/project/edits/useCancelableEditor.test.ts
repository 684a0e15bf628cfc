// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { renderHook } from '@testing-library/react';
import { Suspense, use } from 'react';
import { expect, test } from 'vitest';
import { useFindDialogFiles } from './cancelableFiles';
import { edit } from './edit';
import { useSerializableObjectCancelableEditor } from './useCancelableEditor';

globalThis.vn = createCoreLibrary();

const neverLoaded = new Promise<never>(() => {});

function openLayer() {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layer = project.insertNewLayout('Shore', 0).getLayers().getLayerAt(0);
  const target = { kind: 'layers', place: { project }, layer } as const;
  const { result, rerender, unmount } = renderHook(
    ({ isLoading }) => {
      const options = { serializableObject: layer, targets: [target], onCancel() {} };
      const dialog = useSerializableObjectCancelableEditor(options);
      if (isLoading) use(neverLoaded);
      return dialog;
    },
    { initialProps: { isLoading: false }, wrapper: Suspense },
  );
  return { layer, target, dialog: result, suspend: () => rerender({ isLoading: true }), unmount };
}

test('Cancel takes back what the user did in the dialog, and not what an agent did before that', async () => {
  const { layer, target, dialog } = openLayer();
  edit(target, () => layer.setVisibility(false), { origin: 'tool' });
  edit(target, () => layer.setCamera3DFieldOfView(80));
  await dialog.current.discardChanges();
  expect([layer.getVisibility(), layer.getCamera3DFieldOfView()]).toEqual([false, 45]);
});

test('files that were overwritten in a dialog are put back without Apply', async () => {
  const restored: string[] = [];
  for (const end of ['apply', 'disappear'] as const) {
    const { target, dialog, unmount } = openLayer();
    const files = renderHook(useFindDialogFiles).result.current()!;
    files.restoreOnCancel(async () => void restored.push(end));
    files.notifyOfChange();
    expect(dialog.current.hasUnsavedChanges()).toBe(true);
    if (end === 'apply') dialog.current.applyChanges(target);
    unmount();
  }
  expect(restored).toEqual(['disappear']);
});

test('a dialog that disappears without an answer leaves nothing half done, and one that loads keeps its changes', () => {
  const { layer, target, unmount } = openLayer();
  edit(target, () => layer.setCamera3DFieldOfView(80));
  unmount();
  expect(layer.getCamera3DFieldOfView()).toBe(45);

  const loading = openLayer();
  edit(loading.target, () => loading.layer.setCamera3DFieldOfView(80));
  loading.suspend();
  expect(loading.layer.getCamera3DFieldOfView()).toBe(80);
});
