/*
 * Tests the example library against local test services, which start before either test is
 * registered. The first test goes through loading, lookup and project creation; the second feeds
 * handmade headers to the pure filters and needs no service.
 */
import type { ExampleShortHeader } from '@editor/services/asset';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, vi } from 'vitest';
import { findExample, findLinkedVersion, listExamples, listGamesToRemix } from './exampleLibrary';
import { createNewProjectFromExample } from './newProjectSources';
import { UrlStorageProvider } from './UrlStorageProvider';

// Vitest hoists this above the imports, so the modules under test already see a non-desktop
// environment when they load.
vi.mock('@foundation/optionalRequire', () => ({ isDesktop: false, optionalRequire: () => null }));
vi.stubGlobal('window', { location: { href: 'https://editor.example/' } });
const services = await startTestServices();

it('offers the examples of the service after those that come with the editor, and starts a game from both', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Makes the first listing fail to load the online examples: the bundled ones must still come
  // back. The second listing has to load again, or night-hopper would be missing.
  services.failNext('asset GET /example', 'nonsense');
  expect((await listExamples()).map(({ slug }) => slug)).toContain('cloud-hopper');
  const slugs = (await listExamples()).map(({ slug }) => slug);
  expect(slugs[0]).toBe('cloud-hopper');
  expect(slugs).toContain('night-hopper');

  const start = async (slug: string) => {
    const exampleShortHeader = (await findExample(slug))!;
    const newProjectSetup = {
      storageProvider: UrlStorageProvider,
      saveAsLocation: null,
      creationSource: 'mcp',
    };
    return createNewProjectFromExample({ exampleShortHeader, newProjectSetup });
  };
  expect((await start('cloud-hopper'))?.fileMetadata?.fileIdentifier).toContain('templates/cloud-hopper');
  const source = await start('night-hopper');
  expect(source).toMatchObject({
    templateSlug: 'night-hopper',
    analyticsMetadata: { exampleCompositeSlug: 'mcp-night-hopper' },
  });
  // Fetches the address for real, since a well-formed identifier could still point to nothing.
  expect((await fetch(source!.fileMetadata!.fileIdentifier)).status).toBe(200);
  expect(await findExample('no-such-game')).toBeNull();
});

it('tells starting points, and their versions with other pictures, from games', () => {
  const make = (slug: string, details: Partial<ExampleShortHeader> = {}) =>
    ({ slug, tags: [], ...details }) as Partial<ExampleShortHeader> as ExampleShortHeader;
  // small-runner has neither the tag nor the "starting-" prefix, so only this link from runner can
  // mark it.
  const linkedExampleShortHeaders = [{ slug: 'small-runner', relation: 'pixel-art-version' } as const];
  const runner = make('runner', { tags: ['Starting point'], linkedExampleShortHeaders });
  const examples = [runner, make('small-runner'), make('starting-race'), make('pirates')];
  // runner drops out by its tag, small-runner by the link and starting-race by its prefix, which
  // leaves pirates.
  expect(listGamesToRemix(examples).map(({ slug }) => slug)).toEqual(['pirates']);
  expect(findLinkedVersion(examples, runner, 'pixel-art-version')?.slug).toBe('small-runner');
  // The slug is linked, but under the other relation, so both must match.
  expect(findLinkedVersion(examples, runner, 'non-pixel-art-version')).toBeNull();
});
