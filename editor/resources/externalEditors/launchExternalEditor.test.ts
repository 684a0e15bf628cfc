/*
 * Covers what happens around an external editor: which frames lack stored data, which resources
 * are used in more than one place, and where a result is stored once the editor returns. The
 * sharing tests build small projects and ask again after each change, so their steps depend on the
 * order. The editor itself is replaced by a callback.
 */
import { createCoreLibrary } from '@core/initialize';
import type { Instruction } from '@core/library';
import { addActions } from '@core/testing/actions';
import { refactorWithList } from '@editor/project/edits/edit';
import { duplicateItem } from '@editor/project/items/itemEdits';
import { projectItemKinds } from '@editor/project/items/projectItemKinds';
import { expect, it, vi } from 'vitest';
import type { ExternalEditorOptions } from '../ResourceManagementProps';
import { areSharedInProject, findMissingFrames, launchExternalEditor } from './launchExternalEditor';

vi.stubGlobal('vn', createCoreLibrary());

// Each letter is a frame, and the last column lists the names expected as missing. Names are
// counted, not just looked up: "bb" with one stored "B" still misses one. A `resourceNames` that
// isn't an array counts as nothing stored.
it.each([
  ['frames of which nothing is stored', 'AbCd', {}, 'BD'],
  ['no frame with stored layers', 'AbCd', { resourceNames: ['D', 'B'] }, ''],
  ['a frame that was duplicated since', 'bb', { resourceNames: ['B'] }, 'B'],
  ['all when the stored data is damaged', 'b', { resourceNames: 'B' }, 'B'],
])('misses %s', (_, frames, stored, missing) => {
  // Lower case: the file can't be read.
  const resources = [...frames].map((frame) => ({
    name: frame.toUpperCase(),
    dataUrl: frame === frame.toUpperCase() ? 'data:,' : '',
  }));
  expect(findMissingFrames(resources, stored).join('')).toBe(missing);
});

it('knows the images that an object shares with its copies, also in other scenes', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  // Both animations get the same images, so each image occurs twice within one object. That alone
  // must not count as sharing.
  const addSprite = (sceneName: string, images: string[]) => {
    const sprite = project.getLayout(sceneName).getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
    const sprites = images.map((image) => ({ image }));
    const animations = [{ directions: [{ sprites }] }, { directions: [{ sprites }] }];
    sprite.load({ ...sprite.save(), animations }, project);
  };
  for (const [index, name] of ['Sea', 'Shore'].entries()) project.insertNewLayout(name, index);
  addSprite('Sea', ['idle.png', 'walk.png']);
  expect(areSharedInProject(project, ['idle.png', 'walk.png'])).toBe(false);
  addSprite('Shore', ['walk.png']);
  expect(areSharedInProject(project, ['idle.png'])).toBe(false);
  // One shared image among those asked about is enough: "walk.png" is in both scenes, "idle.png"
  // only in the first.
  expect(areSharedInProject(project, ['idle.png', 'walk.png'])).toBe(true);
});

it('knows the sounds that the events of a scene share with its copy', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const { events } = project.insertNewLayout('Sea', 0);
  addActions(events, ['PlaySound |boom.wav', 'PlaySound |horn.wav']);
  expect(areSharedInProject(project, ['boom.wav', 'horn.wav'])).toBe(false);
  // The copied scene brings its own action with "boom.wav", which makes two uses of the sound.
  duplicateItem(project, projectItemKinds.scene, 'Sea');
  expect(areSharedInProject(project, ['boom.wav'])).toBe(true);
});

it('counts an action as it is in its dialog', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const { events } = project.insertNewLayout('Sea', 0);
  addActions(events, ['PlaySound |boom.wav', 'PlaySound |horn.wav']);
  const { actions } = events.getEventAt(0);
  const original = actions!.get(0);
  // The clone isn't in the list, like an action that is still being edited in a dialog.
  const copy = original.clone();
  const areShared = (replaced?: Instruction) => {
    // Until `stop` is called, the copy counts as part of the list, in place of `replaced` if that
    // is given.
    const stop = refactorWithList(copy, actions!, replaced);
    const result = ['boom.wav', 'horn.wav'].map((name) => areSharedInProject(project, [name]));
    stop();
    return result;
  };
  // Without a replaced action, the original and its copy both use "boom.wav". With the original
  // replaced, one use is left.
  expect(areShared()).toEqual([true, false]);
  expect(areShared(original)).toEqual([false, false]);
  // Now the copy and the second action both use "horn.wav", while "boom.wav" is named only by the
  // original, which doesn't count.
  copy.setParameter(1, 'horn.wav');
  expect(areShared(original)).toEqual([false, true]);
  // The copy has never been left behind in the real list.
  expect(actions!.size()).toBe(2);
});

// The last column is the local path expected in the metadata afterwards; a URL has none.
it.each([
  ['another file', 'hero2.png', 'hero2.png'],
  ['a URL', 'https://projects.example/hero.png', undefined],
])('stores a drawing where the image is by now, if that has got %s meanwhile', async (_, file, expected) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: [{ kind: 'image', name: 'Hero', file: 'hero.png' }] } });
  const hero = project.getResourcesManager().getResource('Hero');
  // The metadata key must match the one in `existingMetadata` below, under which the stored layers
  // are found.
  const editor = { displayName: '', kind: 'image', defaultName: '', metadataKey: 'layers' };
  const options = {
    project,
    resourceNames: ['Hero'],
    extraOptions: { existingMetadata: '{"layers":{"resourceNames":["Hero"]}}' },
    resourceManagementProps: { onFetchNewlyAddedResources: async () => {} },
  } as Partial<ExternalEditorOptions> as ExternalEditorOptions;
  await launchExternalEditor({ ...editor, name: 'tessel' }, options, async () => {
    // Changes the file while the editor is open. The result still names "hero.png", the path from
    // before, which must not end up in the metadata.
    hero.setFile(file);
    return {
      resources: [
        { name: 'Hero', localFilePath: 'hero.png', dataUrl: 'data:image/png;base64,', extension: '.png' },
      ],
      baseNameForNewResources: 'Hero',
      externalEditorData: null,
    };
  });
  expect(hero.parseMetadata()['localFilePath']).toBe(expected);
});
