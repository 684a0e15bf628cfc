/*
 * Loads each extension folder by itself and checks its declarations without running a game.
 * Loading must report no error, each script that is named must exist on disk, and sentences may
 * only mention parameters that their instruction has. The tests share one platform, which fills up
 * as they run, so each works out which extension it has just added.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import type { JsExtension } from './JsExtension';

const vn = createCoreLibrary();
/**
 * A folder counts as an extension only if it has a JsExtension.ts, which leaves out folders of
 * helpers.
 */
const folders = readdirSync(import.meta.dirname, { withFileTypes: true })
  .filter(
    (entry) => entry.isDirectory() && existsSync(join(import.meta.dirname, entry.name, 'JsExtension.ts')),
  )
  .map(({ name }) => name);

test.each(folders)('%s loads, and the files that it names exist', async (folder) => {
  const module: JsExtension = await import(`./${folder}/JsExtension.ts`);
  const platform = vn.JsPlatform.get();
  const before = new Set(platform.extensions.map(({ name }) => name));
  const result = vn.loadExtension((text) => text, vn, platform, module);
  expect(result).toMatchObject({ error: false });

  const extension = platform.extensions.find(({ name }) => !before.has(name))!;
  // Instructions can belong to the extension itself as well as to its objects and behaviors, and
  // all three keep them in the same four collections.
  const owners = [extension, ...extension.objects.values(), ...extension.behaviors.values()];
  const instructions = owners.flatMap(({ actions, conditions, expressions, strExpressions }) => [
    ...actions.items.values(),
    ...conditions.items.values(),
    ...expressions.items.values(),
    ...strExpressions.items.values(),
  ]);
  const scripts = [
    ...extension.objects.values(),
    ...extension.behaviors.values(),
    ...extension.effects.values(),
    ...instructions,
  ].flatMap(({ includeFiles }) => includeFiles);
  const runtime = join(import.meta.dirname, '..');
  // A script may be named with or without its ending, so the path is tried with .ts, with .js and
  // as it stands.
  const missing = scripts.filter(
    (script) => !['.ts', '.js', ''].some((end) => existsSync(join(runtime, script + end))),
  );
  expect(missing).toEqual([]);

  // Parameters count from 0, so a sentence with _PARAM2_ needs at least three of them.
  const brokenSentences = owners
    .flatMap(({ actions, conditions }) => [...actions.items.values(), ...conditions.items.values()])
    .filter((instruction) =>
      [...instruction.getSentence().matchAll(/_PARAM(\d+)_/g)].some(
        ([, index]) => Number(index) >= instruction.getParametersCount(),
      ),
    );
  // Comparing names instead of a count makes a failure show which instructions are wrong.
  expect(brokenSentences.map((instruction) => instruction.getName())).toEqual([]);
});
