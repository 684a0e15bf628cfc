/*
 * Tries the extensions in running games and in exported ones. They are loaded while the module is
 * evaluated, because test.each needs its list before any test runs. The first test plays what each
 * extension declares and expects no problems. The second exports a small voxel game and searches
 * its scripts for marks of large libraries, so that a game does not carry one that it has no use
 * for.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Exporter } from '@core/export/Exporter';
import { PreviewExportOptions } from '@core/export/PreviewExportOptions';
import { createCoreLibrary } from '@core/initialize';
import { makeDiskFiles } from '@core/testing/diskFiles';
import { closeBrowser } from '@core/testing/openPage';
import { playEverything } from '@core/testing/playEverything';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import type { JsExtension } from './JsExtension';

const vn = createCoreLibrary();
const platform = vn.JsPlatform.get();
/**
 * A copy made before the loop below adds to the platform. The difference between the two later
 * gives the extensions to test.
 */
const builtIn = new Set(platform.extensions);
const modules = import.meta.glob<JsExtension>('./*/JsExtension.ts', { eager: true });
// The first argument stands for the translation and returns each text unchanged.
for (const module of Object.values(modules)) vn.loadExtension((text) => text, vn, platform, module);
afterAll(closeBrowser);

test.each(platform.extensions.filter((extension) => !builtIn.has(extension)))(
  'everything that $name declares works in a game',
  async (extension) => {
    expect(await playEverything([extension])).toEqual([]);
  },
);

/** By a name that only the library's own code has. */
const libraries = {
  Box2D: 'emscripten_bind_b2World',
  Jolt: 'emscripten_bind_JoltInterface',
  Recast: 'emscripten_bind_dtCrowd',
  Wallets: 'wallet-standard:app-ready',
  Firebase: 'firebaseremoteconfig',
  Lobbies: 'Looking for lobbies...',
  Steam: 'steamBridge',
};

// The expected names have to follow the order of the table above, because the comparison of arrays
// heeds order. An empty list means that none of the libraries may appear.
test.each([
  [['FirstPerson::FirstPersonController', 'Weapons::Weapon', 'Weapons::Shootable'], []],
  [['Physics2::Physics2Behavior'], ['Box2D']],
  [['Physics3D::Physics3DBehavior'], ['Jolt']],
  [['EnemyAI::Enemy'], ['Recast']],
])('a voxel game with %j carries only the libraries %j', (types, expected) => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-game-'));
  // Registered before the export, so the folder is removed even if a later step throws.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The index keeps the names apart when one object has several behaviors: Behavior0, Behavior1,
  // Behavior2.
  const behaviors = types.map((type, index) => ({ name: `Behavior${index}`, type }));
  const objects = [
    { name: 'World', type: 'Voxel::VoxelWorld' },
    { name: 'Box', type: 'Scene3D::Cube3DObject', behaviors },
  ];
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ layouts: [{ name: 'Scene', objects }] });
  const exporter = new Exporter(makeDiskFiles(), join(process.cwd(), 'dist'));
  exporter.exportProjectForPreview(new PreviewExportOptions(project, folder));
  const scripts = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.js'))
    .map((path) => readFileSync(join(folder, path), 'utf8'));
  // One script with the mark is enough. All the libraries are searched for in each case, so an
  // unexpected one fails the test as much as a missing one.
  const carried = Object.entries(libraries).filter(([, mark]) => scripts.some((text) => text.includes(mark)));
  expect(carried.map(([name]) => name)).toEqual(expected);
});
