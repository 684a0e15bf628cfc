/** The scripts of the extension, after those that all of them need. */
export const getIncludeFiles = (...names: string[]): string[] =>
  ['jolt', 'Physics3DRuntimeBehavior', ...names].map((name) => `Extensions/Physics3DBehavior/${name}`);
