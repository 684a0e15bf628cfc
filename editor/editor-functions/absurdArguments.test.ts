/*
 * Calls each editor function 100 times with generated arguments that fit its schema but make
 * little sense. Messages must not contain the traces of a crash, and a call that fails must leave
 * the project as it was. The arguments come from a seeded generator, so that every run makes the
 * same choices.
 */
import { buildRichProject } from '@core/testing/richProject';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { expect, it, vi } from 'vitest';
import { editorFunctions } from './editorFunctions';
import { listEditorFunctions } from './runEditorFunctionCalls';
import { callTool } from './testing/callTool';

/**
 * The part of JSON Schema that the generator below understands.
 */
interface Schema {
  type?: string | string[];
  enum?: unknown[];
  anyOf?: Schema[];
  items?: Schema;
  properties?: Record<string, Schema>;
  required?: string[];
}

/**
 * Texts that tend to break careless code: `__proto__` and `constructor` are found on any plain
 * object, and `1e999` becomes Infinity as a number.
 */
const texts = [
  '',
  ' ',
  '__proto__',
  'constructor',
  'a.b[',
  '-1',
  '1e999',
  '0,0',
  'NaN,1',
  '{}',
  'null',
  '"\n😀',
  'New',
];
/** Tools, and arguments of tools. */
const needsBrowser = ['run_script', 'run_gameplay_test', 'surface_beneath', 'drop_to_surface'];
const numbers = [0, -1, 0.5, 3, 1e9];

/** Arguments of the right types and with real names, so that they get past the schema and the lookups. */
function makeArgumentsMaker(names: Record<string, string[]>) {
  let seed = 1;
  function pick<Item>(items: Item[]): Item {
    // The seed never becomes 0, as the modulus is prime, and the product stays small enough to be
    // exact. The first step gives 16807, which picks index 2 of five items.
    seed = (seed * 16807) % 2147483647;
    return items[seed % items.length]!;
  }
  return function make(schema: Schema, key = ''): unknown {
    if (schema.enum) return pick(schema.enum);
    if (schema.anyOf) return make(pick(schema.anyOf), key);
    const type = pick([schema.type].flat());
    if (type === 'boolean') return pick([true, false]);
    if (type === 'number' || type === 'integer') return pick(numbers);
    if (type === 'array') return Array.from({ length: pick([1, 2]) }, () => make(schema.items!));
    // For a known name, three of four picks take a real one, so that most calls get past the
    // lookup.
    if (type !== 'object') return pick(key in names && pick([true, true, true, false]) ? names[key]! : texts);
    // Required fields and those with real names are always filled in, other optional ones about
    // once in four times.
    const fields = Object.entries(schema.properties ?? {}).filter(
      ([name]) =>
        !needsBrowser.includes(name) &&
        (schema.required?.includes(name) || name in names || pick([true, false, false, false])),
    );
    return Object.fromEntries(fields.map(([name, field]) => [name, make(field, name)]));
  };
}

const tools = listEditorFunctions().filter(({ name }) => !needsBrowser.includes(name));

it.each(tools)('$name explains absurd arguments, and changes nothing when it fails', async ({ name }) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  let project = buildRichProject();
  const scene = project.getLayoutAt(0);
  const extension = project.getEventsFunctionsExtensionAt(0);
  const make = makeArgumentsMaker({
    scene_name: [scene.getName()],
    object_name: scene.getObjects().objects.map((object) => object.getName()),
    layer_name: [''],
    extension_name: [extension.getName()],
    function_name: [extension.getEventsFunctions().getEventsFunctionAt(0).getName()],
    custom_behavior_name: [extension.getEventsBasedBehaviors().getAt(0).getName()],
    custom_object_name: [extension.getEventsBasedObjects().getAt(0).getName()],
    variant_name: [''],
  });
  let before = serializeToJSON(project);
  for (let round = 0; round < 100; round++) {
    const args = make(editorFunctions[name]!.inputSchema as Schema);
    const { success, message, warnings } = await callTool(project, name, args);
    const call = JSON.stringify(args);
    // A soft check lets the remaining rounds run, so that one run reports all failing calls.
    expect
      .soft(`${message} ${warnings}`, call)
      .not.toMatch(/Cannot (read|set) propert|is not (a function|iterable)|\[object Object/);
    const after = serializeToJSON(project);
    if (!success) expect.soft(after === before, `${call} ${message}`).toBe(true);
    if (after !== before) {
      // Starts afresh after a change, since the call may have renamed or deleted what the real
      // names refer to.
      project = buildRichProject();
      before = serializeToJSON(project);
    }
  }
});
