import { createCoreLibrary } from '@core/initialize';
import type { ImageResource, Project } from '@core/library';
import { expect, it, vi } from 'vitest';
import {
  createOrUpdateResources,
  saveExternalEditorMetadataInResources,
} from './externalEditors/externalEditorResults';
import { getAllResources } from './getAllResources';
import { addResourcesToProject, moveResources, urlOriginName } from './resourceEdits';
import { getResourceCustomPropertyValue, setResourceCustomPropertyValue } from './resourceMetadata';

vi.stubGlobal('vn', createCoreLibrary());

function makeProject(names: string) {
  const project = new vn.Project();
  const makeImage = (name: string) => Object.assign(new vn.ImageResource(), { name, file: `${name}.png` });
  addResourcesToProject(project, [...names].map(makeImage));
  const resources = project.getResourcesManager();
  const getOrder = () =>
    getAllResources(resources)
      .map(({ name }) => name)
      .join('');
  return { project, getOrder, get: (name: string) => resources.getResource(name) };
}

it.each([
  ['CA', 'after', 'D', 'BDAC'],
  ['CD', 'before', 'A', 'CDAB'],
  ['ABD', 'before', 'B', 'ABDC'],
] as const)('moves %s %s %s', (moved, side, target, order) => {
  const { project, get, getOrder } = makeProject('ABCD');
  moveResources(project, [...moved].map(get), get(target), side);
  expect(getOrder()).toBe(order);
  expect(get('C').getFile()).toBe('C.png');
});

const addShip = (project: Project, originName: string): string => {
  const image = Object.assign(new vn.ImageResource(), { name: 'ship', file: 'https://example.org/ship' });
  image.setOrigin(originName, '/ship');
  return addResourcesToProject(project, [image])[0]!;
};

it('adds the file of a URL again once the first one was downloaded, as it may be a new one', () => {
  const { project, get } = makeProject('');
  addShip(project, urlOriginName);
  expect(addShip(project, urlOriginName)).toBe('ship');
  get('ship').setFile('assets/ship.png');
  expect(addShip(project, urlOriginName)).toBe('ship2');
});

it('adds a file of the store once, unless the user has changed it', () => {
  const { project, get } = makeProject('');
  const add = () => addShip(project, 'store');
  add();
  get('ship').setFile('assets/ship.png');
  expect(add()).toBe('ship');
  createOrUpdateResources({
    project,
    resourceKind: 'image',
    baseNameForNewResources: '',
    resources: [{ name: 'ship', dataUrl: 'data:image/png;base64,', extension: '.png' }],
  });
  expect(add()).toBe('ship2');
});

it('stores each version of an image that an animation uses several times', async () => {
  const { project, get } = makeProject('A');
  (get('A') as ImageResource).setSmooth(false);
  const frames = ['changed', 'original', 'original', 'changed'].map((content) => ({
    name: 'A',
    localFilePath: 'A.png',
    dataUrl: `data:image/png;base64,${btoa(content)}`,
    extension: '.png',
  }));
  const modified = createOrUpdateResources({
    project,
    resourceKind: 'image',
    baseNameForNewResources: 'Walk',
    resources: frames,
  });
  expect(modified.map(({ resource }) => resource.name)).toEqual(['A', 'Walk', 'Walk', 'A']);
  expect(await (await fetch(get('A').getFile())).text()).toBe('changed');
  expect(await (await fetch(get('Walk').getFile())).text()).toBe('original');
  expect(get('Walk').isSmooth()).toBe(false);
  expect(JSON.parse(get('Walk').getMetadata())).toEqual({ extension: '.png' });
});

it('keeps the settings of the images that are saved as new ones', () => {
  const { project, get } = makeProject('AB');
  (get('B') as ImageResource).setSmooth(false);
  const output = { dataUrl: 'data:image/png;base64,', extension: '.png' };
  const modified = createOrUpdateResources({
    project,
    resourceKind: 'image',
    baseNameForNewResources: 'Walk',
    openedNames: ['A', 'B', 'B'],
    resources: [2, 0, 1, undefined].map((originalIndex) => ({ ...output, originalIndex })),
  });
  expect(modified.map(({ resource }) => resource.name)).toEqual(['Walk', 'Walk2', 'Walk', 'Walk3']);
  expect(['Walk', 'Walk2'].map((name) => get(name).isSmooth())).toEqual([false, true]);
  expect(get('B').getFile()).toBe('B.png');
});

it('stores what an external editor saved, and loses nothing when that fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { project, get } = makeProject('AB');
  setResourceCustomPropertyValue(get('A'), 'isLit', false);
  const output = { dataUrl: `data:image/png;base64,${btoa('drawing')}`, extension: '.png' };
  const modifiedResources = createOrUpdateResources({
    project,
    resourceKind: 'image',
    baseNameForNewResources: 'A',
    resources: [
      { ...output, name: 'A', localFilePath: 'A.png' },
      { ...output, name: 'B', dataUrl: '' },
      output,
      output,
    ],
  });
  expect(modifiedResources.map(({ resource }) => resource.name)).toEqual(['A', 'A2', 'A3']);
  expect(get('B').getFile()).toBe('B.png');

  // The storage took none of the files.
  saveExternalEditorMetadataInResources({ modifiedResources, metadataKey: 'layers', metadata: [1] });
  expect(await (await fetch(get('A2').getFile())).text()).toBe('drawing');
  expect(JSON.parse(get('A').getMetadata())).toMatchObject({ localFilePath: 'A.png', layers: [1] });
  expect(getResourceCustomPropertyValue(get('A'), 'isLit', true)).toBe(false);
  // Now drawn as part of an animation, which keeps the layers. Its own may still belong to the image.
  const save = (metadata: unknown) =>
    saveExternalEditorMetadataInResources({ modifiedResources, metadataKey: 'layers', metadata });
  save(null);
  expect(get('A').parseMetadata()).not.toHaveProperty('layers');
  save({ imageHashes: ['1'] });
  save(null);
  expect(get('A').parseMetadata()).toHaveProperty('layers');
});

it.each([
  ['hit.ogg', 'hit2.wav'],
  ['jump.mp3', 'jump.wav'],
  ['Mr.Fox', 'Mr.Fox'],
])('names a new sound after %s', (baseNameForNewResources, name) => {
  const { project } = makeProject('');
  addResourcesToProject(project, [
    Object.assign(new vn.AudioResource(), { name: 'hit.ogg', file: 'hit.ogg' }),
  ]);
  const resources = [{ dataUrl: 'data:audio/wav;base64,', extension: '.wav' }];
  const options = { project, resourceKind: 'audio', baseNameForNewResources, resources };
  expect(createOrUpdateResources(options).map(({ resource }) => resource.getName())).toEqual([name]);
});
