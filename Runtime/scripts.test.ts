import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { isInThreeDimensions } from '@core/tables/runtimeScripts';
import { expect, test } from 'vitest';

const isBundled = (path: string) => /\/(internal|editor)\//.test(path);

/** Code in `internal/` is bundled into the scripts that import it. */
function needsThreeDimensions(path: string): boolean {
  const source = readFileSync(`Runtime/${path}.ts`, 'utf8');
  return [...source.matchAll(/^import (?!type )[^;]*?from '([^']+)'/gm)].some(([, from = '']) => {
    const imported = from.startsWith('.') ? posix.join(posix.dirname(path), from) : from;
    return /^(three|@runtime\/three)/.test(from) || (isBundled(imported) && needsThreeDimensions(imported));
  });
}

test('exporters know of every script that needs the 3D renderer', () => {
  const scripts = readdirSync('Runtime/Extensions', { recursive: true, encoding: 'utf8' })
    .map((path) => `Extensions/${path.replaceAll('\\', '/')}`)
    .filter((path) => path.endsWith('.ts') && !/(\.test|\.d|JsExtension)\.ts$/.test(path) && !isBundled(path))
    .map((path) => path.replace('.ts', ''));
  const inThreeDimensions = scripts.filter(needsThreeDimensions).map((path) => `${path}.js`);
  expect(inThreeDimensions.length).toBeGreaterThan(0);
  expect(inThreeDimensions.filter((path) => !isInThreeDimensions(path))).toEqual([]);
});
