/*
 * Checks which URLs the loader gives out: stamped and cached ones for local files, and remote ones
 * that are only marked for use in a canvas.
 */
import { createCoreLibrary } from '@core/initialize';
import * as path from 'pathe';
import { expect, it, vi } from 'vitest';
import { ResourcesLoader } from './ResourcesLoader';
import { notifyResourceExternallyChanged } from './resourcesWatcher';

// Having a path module makes the loader take its branch for local files. This one uses forward
// slashes on every system, as the expected URLs do.
vi.mock('@foundation/optionalRequire', () => ({ optionalRequire: () => path }));
vi.stubGlobal('vn', createCoreLibrary());

function makeProject(projectFile: string) {
  const project = new vn.Project();
  project.setProjectFile(projectFile);
  for (const name of ['hero', 'sky']) {
    const resource = new vn.ImageResource();
    resource.setName(name);
    resource.setFile(`${name}.png`);
    project.getResourcesManager().addResource(resource);
  }
  return project;
}

it('keeps the URL of a local file until the file changes', () => {
  const project = makeProject('/moon/game.json');
  const getUrls = () => ['hero', 'sky'].map((name) => ResourcesLoader.getResourceFullUrl(project, name));
  const [hero, sky] = getUrls();
  expect(hero).toMatch(/^\/moon\/hero\.png\?cache=\d+$/);
  // The same resource name in another project has its own entry and must not get the first
  // project's URL.
  expect(ResourcesLoader.getResourceFullUrl(makeProject('/mars/game.json'), 'hero')).toMatch(/^\/mars\//);
  expect(getUrls()).toEqual([hero, sky]);

  // A name without a resource is skipped and must not throw.
  ResourcesLoader.burstUrlsCacheForResources(project, ['hero', 'unknown']);
  expect(getUrls()).toEqual([expect.not.stringContaining(hero!), sky]);
  // The watcher reports a file, not the name of a resource, hence the extension.
  notifyResourceExternallyChanged({ identifier: 'sky.png' });
  expect(getUrls()[1]).not.toBe(sky);
});

// The mark is added with ? or &, depending on whether there already is a query. Blob and data URLs
// stay as they are, as they aren't requests to a server.
it.each([
  ['https://a.test/b.png', 'https://a.test/b.png?vnUsage=canvas'],
  ['https://a.test/b.png?c=d', 'https://a.test/b.png?c=d&vnUsage=canvas'],
  ['blob:https://a.test/1', 'blob:https://a.test/1'],
  ['data:image/png;base64,', 'data:image/png;base64,'],
])('loads %s for a canvas from %s', (url, canvasUrl) => {
  const project = makeProject('/moon/game.json');
  expect(ResourcesLoader.getFullUrl(project, url, { isResourceForCanvas: true })).toBe(canvasUrl);
  expect(ResourcesLoader.getFullUrl(project, url)).toBe(url);
});
