/*
 * Runs the loader on a folder of small modules written for the test, and checks which of them are
 * loaded, reported as failed or left out. The modules are source texts on the disk, which the
 * loader finds and reads through the local modules and declares in a real core library. The mock
 * of optionalRequire is what lets this work outside of the desktop program.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { makeLocalExtensionsLoader } from './makeLocalExtensionsLoader';

// Vitest moves this call above the imports, so the factory imports what it needs by itself.
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});

/**
 * WeatherExample and Excluded share this code and would register "Weather" again, so the single
 * entry expected below shows that neither has run.
 */
const working = `
  exports.createExtension = (translate, vn) =>
    new vn.PlatformExtension().setExtensionInformation('Weather', translate('Weather'), '', '', '');
  exports.runExtensionSanityTests = () => [];
  exports.registerInstanceRenderers = (service) => service.registered.push('Weather');`;

it('loads what is wanted, and reports what fails without stopping there', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const vnrtRoot = makeFolder();
  const modules = {
    Weather: working,
    WeatherExample: working,
    Excluded: working,
    Faulty: 'throw new Error("Not today");',
  };
  for (const [name, code] of Object.entries(modules)) {
    mkdirSync(join(vnrtRoot, 'Runtime', 'Extensions', name), { recursive: true });
    writeFileSync(join(vnrtRoot, 'Runtime', 'Extensions', name, 'JsExtension.js'), code);
  }
  // Without a JsExtension.js, this folder gives neither a result nor an error.
  mkdirSync(join(vnrtRoot, 'Runtime', 'Extensions', 'ScriptsOnly'));
  const shipped = [...Object.keys(modules), 'Lost'];
  writeFileSync(join(vnrtRoot, 'Runtime', 'extensionModules.json'), JSON.stringify(shipped));

  const vn = createCoreLibrary();
  const objectsRenderingService = { registered: [] };
  const { results, expectedNumberOfJSExtensionModulesLoaded } = await makeLocalExtensionsLoader({
    vn,
    objectsRenderingService,
    filterExamples: true,
    excludedExtensionNames: ['Excluded'],
    onFindVNRT: async () => ({ vnrtRoot }),
  }).loadAllExtensions((text) => text.toUpperCase());

  const outcomes = results.map(({ extensionModulePath, result }) => [
    extensionModulePath.split('/').at(-2),
    result.error,
  ]);
  expect(Object.fromEntries(outcomes)).toEqual({ Weather: false, Faulty: true });
  // Five names are shipped. The example and the excluded one don't count, which leaves Weather,
  // Faulty and Lost, although Lost has no file and therefore no result.
  expect(expectedNumberOfJSExtensionModulesLoaded).toBe(3);
  expect(objectsRenderingService.registered).toEqual(['Weather']);
  expect(vn.JsPlatform.get().extensions.find(({ name }) => name === 'Weather')?.fullName).toBe('WEATHER');
  rmSync(vnrtRoot, { recursive: true });
  vi.restoreAllMocks();
});
