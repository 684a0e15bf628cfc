import { readdirSync, readFileSync } from 'node:fs';
import { isInThreeDimensions } from '@core/tables/runtimeScripts';
import { expect, test } from 'vitest';

test('exporters know of every script that needs the 3D renderer', () => {
  const files = (readdirSync('Runtime/Extensions', { recursive: true }) as string[])
    .filter((path) => path.endsWith('.ts') && !/(\.test|\.d|JsExtension)\.ts$/.test(path))
    .filter((path) =>
      /^import (?!type )[^;]*from '(three|@runtime\/three)/m.test(
        readFileSync(`Runtime/Extensions/${path}`, 'utf8'),
      ),
    )
    .map((path) => `Extensions/${path.replaceAll('\\', '/').replace('.ts', '.js')}`);
  expect(files.length).toBeGreaterThan(0);
  expect(files.filter((path) => !isInThreeDimensions(path))).toEqual([]);
});
