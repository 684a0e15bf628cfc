/*
 * Compares a project with a faked store, and the disk is faked as well: `files` holds what the
 * project's folder contains, by base name, and the stubbed fetch answers each URL with its last
 * path segment. A file is therefore unchanged when its content is its own name. The second part
 * runs on the origins that the first one left.
 */
import path from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { afterEach, expect, it, vi } from 'vitest';
import { disownChangedFiles } from './disownChangedFiles';
import { updateResourceJsonMetadata } from './resourceMetadata';

vi.stubGlobal('vn', createCoreLibrary());

const files: Record<string, string> = {};
// Vitest hoists this call above the imports, so `files` may be touched only in functions that run
// later.
vi.mock('@foundation/optionalRequire', () => ({
  optionalRequire: (name: string) =>
    ({ path, fs: { promises: { readBytes: async (file: string) => read(files[path.basename(file)]) } } })[
      name
    ] ?? null,
}));

/**
 * A missing entry rejects like a missing file, so "removed" has no hash and counts as changed.
 */
function read(content: string | undefined): Uint8Array {
  if (content === undefined) throw new Error('ENOENT');
  return new TextEncoder().encode(content);
}

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('tells a file of the store from what another program has made of it', async () => {
  const project = new vn.Project();
  project.setProjectFile('/game/game.json');
  const resources = project.getResourcesManager();
  const names = ['same', 'painted', 'removed', 'atlas', 'unreachable'];
  for (const name of names) {
    const resource = new vn.ImageResource();
    resource.setName(name);
    resource.setFile(`assets/${name}`);
    resource.setOrigin('store', `/${name}`);
    resources.addResource(resource);
  }
  // The atlas file itself matches the store, but it loses its origin because "painted", which it
  // embeds, has changed.
  updateResourceJsonMetadata(resources.getResource('atlas'), {
    embeddedResourcesMapping: { 'painted.png': 'painted' },
  });
  Object.assign(files, { same: 'same', painted: 'by the user', atlas: 'atlas', unreachable: 'by the user' });
  vi.stubGlobal('fetch', async (url: string) => {
    const name = path.basename(new URL(url).pathname);
    // A failed download proves nothing, so this resource keeps its origin although its content
    // differs.
    if (name === 'unreachable') throw new Error('Offline');
    return new Response(name);
  });

  const storeFiles = names.map((name) => ({
    originName: 'store',
    originIdentifier: `/${name}`,
    url: `https://store.example.org/${name}`,
  }));
  await disownChangedFiles(project, storeFiles);
  const isOriginal = (name: string) => resources.getResource(name).getOriginName() === 'store';
  expect(names.filter(isOriginal)).toEqual(['same', 'unreachable']);

  // A store that never answers doesn't keep the user from adding something.
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  // Not awaited yet: the fetch never settles, so only the advanced clock, well past the limit of
  // 15 seconds, can end the comparison.
  const comparison = disownChangedFiles(project, storeFiles);
  await vi.advanceTimersByTimeAsync(60_000);
  await comparison;
  expect(names.filter(isOriginal)).toEqual(['same', 'unreachable']);
});
