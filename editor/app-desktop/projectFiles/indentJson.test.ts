import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { expect, it } from 'vitest';
import { indentJson } from './indentJson';

createCoreLibrary();

it.each<[string, unknown]>([
  ['a project', buildRichProject().save()],
  ['texts with signs of JSON', { 'a"{': ['\\', '\\"', '[1, 2]: "x"\n', 'é 🦊 \ud800', ''], '': '' }],
  ['empty values', [{}, [], [[]], { a: {} }, null, -1.5e-7, true]],
  ['deep nesting, which takes many times the space', JSON.parse(`${'['.repeat(300)}0${']'.repeat(300)}`)],
  ['no object', 'x'],
])('indents %s like JSON.stringify', (_, value) => {
  const json = new TextEncoder().encode(JSON.stringify(value));
  expect(new TextDecoder().decode(indentJson(json))).toBe(`${JSON.stringify(value, null, 2)}\n`);
});
