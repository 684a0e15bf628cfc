import { createCoreLibrary } from '@core/initialize';
import { pickFiles } from '@foundation/browser/pickFiles';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { expect, it, vi } from 'vitest';
import type { ResourceSourceContext } from '../ResourceSource';
import { getResourceKindMetadata } from '../resourceKinds';
import { makeUploadSource } from './makeUploadSource';

vi.mock('@foundation/browser/pickFiles');
vi.stubGlobal('vn', createCoreLibrary());

it('leaves out files that a picker should not have offered, and names them', async () => {
  const showMessageBox = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  const names = ['ship.GLB', 'notes.txt', 'glb', 'tree.glb'];
  vi.mocked(pickFiles).mockResolvedValue(names.map((name) => new File([name], name)));
  const context = {
    project: new vn.Project(),
    options: { multiSelection: true },
  } as unknown as ResourceSourceContext;

  const { selectResourcesHeadless } = makeUploadSource(getResourceKindMetadata('model3D')!);
  const resources = await selectResourcesHeadless!(context);
  expect(resources.map((resource) => resource.getName())).toEqual(['ship.GLB', 'tree.glb']);
  expect(showMessageBox.mock.calls).toEqual([
    ['The following file(s) cannot be used for this kind of object: notes.txt, glb', 'warning'],
  ]);
});

it('adds the files that can be read, and says which cannot', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const showMessageBox = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  const files = ['hero.png', 'gone.png', 'coin.png'].map((name) => new File([name], name));
  vi.spyOn(files[1]!, 'arrayBuffer').mockRejectedValue(new Error('The file has moved.'));
  vi.mocked(pickFiles).mockResolvedValue(files);
  const context = { project: new vn.Project(), options: { multiSelection: true } };

  const { selectResourcesHeadless } = makeUploadSource(getResourceKindMetadata('image')!);
  const resources = await selectResourcesHeadless!(context as unknown as ResourceSourceContext);
  expect(resources.map((resource) => resource.getName())).toEqual(['hero.png', 'coin.png']);
  expect(showMessageBox.mock.lastCall![0]).toMatch(/gone\.png\n\nThe file has moved\.$/);
});
