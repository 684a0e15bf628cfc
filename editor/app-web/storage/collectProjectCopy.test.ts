/*
 * Runs collectProjectCopy on a real project whose resources each stand for one kind of address,
 * with fetch and the page's location replaced by stubs.
 */
import { createCoreLibrary } from '@core/initialize';
import { openBoughtFile } from '@foundation/files/boughtFiles';
import { expect, it, vi } from 'vitest';
import { collectProjectCopy } from './collectProjectCopy';

vi.stubGlobal('vn', createCoreLibrary());
vi.stubGlobal('window', { location: { origin: 'https://editor.example', href: 'https://editor.example/' } });
// Addresses with "gone" in them answer 404; the others deliver a small body.
vi.stubGlobal(
  'fetch',
  async (url: string) => new Response('picture', { status: url.includes('gone') ? 404 : 200 }),
);

it('gives the files of this site safe and distinct paths, and reports those that it lacks', async () => {
  // The order counts: the saved resources are compared by index. "Hero" becomes "Hero2" because
  // "hero.png" is taken when case is ignored, and the extension of "../up" is refused as it isn't
  // a plain one.
  const resources = [
    { name: 'hero.png', file: 'blob:1', expected: 'assets/image/hero.png' },
    { name: 'Hero', file: 'blob:2', metadata: '{"extension":".png"}', expected: 'assets/image/Hero2.png' },
    { name: 'Sky', file: 'https://editor.example/t/sky%201.jpg?v=2', expected: 'assets/image/sky 1.jpg' },
    { name: '../up', file: 'blob:3', metadata: '{"extension":"./../x"}', expected: /^assets\/image\/[^/]+$/ },
    { name: 'Public', file: 'https://elsewhere.example/a.png', expected: 'https://elsewhere.example/a.png' },
    { name: 'Bought', file: 'https://shop.example/b.png', expected: 'assets/image/b.png' },
    { name: 'Gone', file: 'blob:gone', expected: 'blob:gone' },
    { name: 'Relative', file: 'a.png', expected: 'a.png' },
  ];
  const project = vn.ProjectHelper.createNewVNRTProject();
  for (const { name, file, metadata = '' } of resources) {
    const resource = new vn.ImageResource();
    resource.setName(name);
    resource.setFile(file);
    resource.setMetadata(metadata);
    project.getResourcesManager().addResource(resource);
  }

  // Makes the shop's address count as bought. Without it, the file would be treated as public and
  // keep its URL.
  openBoughtFile('https://shop.example/b.png', 'token');
  const { textFiles, blobFiles, erroredResources } = await collectProjectCopy(project, () => {});
  const saved = JSON.parse(textFiles[0]!.text).resources.resources;
  for (const [index, { expected }] of resources.entries()) expect(saved[index].file).toMatch(expected);
  // The two heroes, the sky, "../up" and the bought picture.
  expect(blobFiles).toHaveLength(5);
  // "Relative" comes first although it is last in the list: it is reported before the downloads
  // start, "Gone" after them.
  expect(erroredResources.map(({ resourceName }) => resourceName)).toEqual(['Relative', 'Gone']);
  // The paths are written to the serialized copy, and the open project keeps its blob URL.
  expect(project.getResourcesManager().getResource('Hero').getFile()).toBe('blob:2');
});
