/*
 * Checks the documentation tools through `callTool`, as a caller would use them, and the typings
 * reader directly on a small made-up source. The searches share one project, while the test of
 * full docs builds a richer one with extensions of its own.
 */
import { declareExtensions } from '@core/testing/declareExtensions';
import { buildRichProject } from '@core/testing/richProject';
import { expect, it } from 'vitest';
import { readJavaScriptReference } from '../docs/javaScriptReference';
import { callTool, makeToolProject } from '../testing/callTool';

const project = makeToolProject();

it.each([
  ['destroy an object', 'action `Delete({object})`'],
  ['at the beginning of the scene', 'condition `DepartScene()`'],
  ['restart scene', 'action `Scene('],
  ['click on an object', 'condition `IsCursorOnObject('],
  ['save a value in storage', 'action `EcrireFichierExp('],
  ['length of an array', 'expression `VariableChildCount('],
  ['number of items in an array', 'expression `VariableChildCount('],
  ['lives of the player', 'action `SetNumberVariable('],
  ['next level', 'action `Scene('],
  ['jump speed', 'expression `{object}.PlatformerObject::JumpSpeed()` (number)'],
  ['SetX', 'action `SetX({object}, {Sign: one of = + - * /}, {Value: number})`'],
])('finds "%s"', async (query, expected) => {
  // The expected text may be anywhere among the first three results. Some expectations stop at the
  // opening parenthesis, so that they don't depend on the parameters.
  expect((await callTool(project, 'search_docs', { query, limit: 3 })).docs).toContain(expected);
});

it("documents every extension that it lists, the project's own too", async () => {
  const rich = buildRichProject();
  declareExtensions(rich);
  const read = (extension_names?: string) => callTool(rich, 'read_full_docs', { extension_names });
  // Takes the word after "- " at the start of each line, which is where `listExtensions` puts the
  // name.
  const names = (await read()).docs.match(/(?<=^- )\w+/gm) as string[];
  expect(names).toContain(rich.extensions[0]!.name);
  for (const name of names) expect((await read(name)).docs).toMatch(new RegExp(`^# ${name}: `));
  // All the names together exceed the length of one answer, so some must be left for another call.
  expect((await read(names.join())).message).toContain('call again for');
  expect((await read('Keyboard')).message).toContain('Did you mean "BuiltinKeyboard"?');
});

it('reads declarations and inherited members from typings, without the private ones', () => {
  // The unclosed brace in the comment and the parameter type spread over lines would mislead a
  // reader that finds the end of a member by counting braces naively.
  const typings = `declare namespace vnrt {
export class Base {
    /** Secret. */
    private hidden;
    /**
     * Moves {it.
     */
    move(to: {
        x: number;
    }): void;
}
/** A thing. */
export class Thing extends Base {
}
}`;
  const read = (...names: string[]) => readJavaScriptReference(typings, names);
  expect(read()).toMatch(/declares: Base, Thing\.$/);
  expect(read('vnrt.Thing')).toBe('/** A thing. */\nexport class Thing extends Base {\n}');
  // `move` is declared in `Base`, so finding it under `Thing` shows that inheritance is followed.
  expect(read('Thing.move')).toMatch(/Moves.*x: number;\n {4}}\): void;$/s);
  expect(read('Base')).not.toMatch(/Secret|hidden/);
  expect(read('move')).toContain('Did you mean Base.move?');
});
