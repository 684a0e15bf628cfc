/**
 * Which scripts of the game runtime a game page loads. Paths are relative to the runtime's folder.
 *
 * The scripts of objects, behaviors, effects and instructions are named by their declarations (include files). This
 * table knows the rest: what games share, and what else a declared file needs.
 */
export type RuntimeFeature = 'threeDimensions' | 'debugger' | 'inGameEditor' | 'gameplayTests';

/** In the order of the page, before all scripts of extensions. Each belongs to the features that need it. */
const sharedScripts: readonly { path: string; features?: readonly RuntimeFeature[] }[] = [
  { path: 'vnrt.js' },
  { path: 'vnrt-2d.js' },
  { path: 'vnrt-3d.js', features: ['threeDimensions', 'inGameEditor'] },
  { path: 'vnrt-debugger.js', features: ['debugger', 'gameplayTests', 'inGameEditor'] },
  { path: 'vnrt-gameplay-tests.js', features: ['gameplayTests'] },
  { path: 'vnrt-in-game-editor.js', features: ['inGameEditor'] },
];
export const getSharedScripts = (wanted: ReadonlySet<RuntimeFeature>): string[] =>
  sharedScripts
    .filter(({ features }) => features?.some((feature) => wanted.has(feature)) ?? true)
    .map(({ path }) => path);

/** Custom 3D objects need these besides what their children do. */
export const customObject3DScripts: readonly string[] = [
  'Extensions/3D/A_RuntimeObject3D.js',
  'Extensions/3D/A_RuntimeObject3DRenderer.js',
  'Extensions/3D/CustomRuntimeObject3D.js',
  'Extensions/3D/CustomRuntimeObject3DRenderer.js',
];

/** Folders of extensions whose scripts need the feature `threeDimensions`. */
const foldersInThreeDimensions: readonly string[] = [
  'Extensions/3D/',
  'Extensions/Looks3D/',
  'Extensions/Physics3DBehavior/',
  'Extensions/Voxel/',
  'Extensions/FirstPerson/',
  'Extensions/Weapons/',
  'Extensions/EnemyAI/',
];
export const isInThreeDimensions = (scriptPath: string): boolean =>
  foldersInThreeDimensions.some((folder) => scriptPath.startsWith(folder));

/**
 * Layers have lights from the start, which show nothing in a game without 3D objects. Such a game leaves out the
 * scripts of all 3D effects but this one, and with them the feature `threeDimensions`.
 */
export const effectsSeenAlone: readonly string[] = ['Scene3D::Skybox'];

/** Games with Ogg files load it in browsers that can't decode them. */
export const oggDecoder = 'vnrt-ogg.js';

/** Files that a script loads when a game turns out to need them: they are exported with it, but no page names them. */
const filesLoadedLater: Readonly<Record<string, readonly string[]>> = {
  // Never loaded, but the licence has to go wherever the script goes.
  'Extensions/Spine/spine-runtime/spine-runtime.js': ['Extensions/Spine/spine-runtime/LICENSE.txt'],
  'Extensions/3D/Model3DRuntimeObject.js': [
    'Extensions/3D/draco/draco_wasm_wrapper.js',
    'Extensions/3D/draco/draco_decoder.wasm',
  ],
};
export const getFilesLoadedLater = (scriptPath: string): readonly string[] =>
  filesLoadedLater[scriptPath] ?? [];
