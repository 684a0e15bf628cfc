// @vitest-environment happy-dom
import { savedClasses, savedSceneStates } from '@runtime/engine';
import { behaviorClasses, objectClasses } from '@runtime/registry';
import { expect, test } from 'vitest';
import { ManualTask, PreloadTask, TaskGroup, WaitTask } from '../../scene/AsyncTask';
import { playScene } from '../../testing/playScene';
import { type Encoded, FieldWriter } from './savedFields';

// All extensions register their classes.
import.meta.glob(
  ['../*/*.ts', '!**/*{JsExtension,-renderer,.test,.bench,.d}.ts', '!../ExampleJsExtension/*'],
  { eager: true },
);

const heading = 'Each class, and the names of its fields in saved games. Written by savedFields.test.ts.\n';

test('the fields in saved games and online messages keep their names', async () => {
  const objects = [...objectClasses.keys()].map((type) => ({ name: type, type }));
  const { scene } = await playScene(objects, [{ name: 'Sprite' }]);
  const writer = new FieldWriter(() => undefined);
  const fieldsByClass = new Map<string, Set<string>>();
  function note(className: string, fields: Record<string, Encoded>): void {
    const names = fieldsByClass.get(className) ?? new Set();
    fieldsByClass.set(className, names);
    for (const [name, value] of Object.entries(fields)) {
      names.add(name);
      noteInside(value);
    }
  }
  function noteInside(value: Encoded | undefined): void {
    if (Array.isArray(value)) value.forEach(noteInside);
    else if (value && typeof value === 'object')
      if (value['$'] === 'instance')
        note(String(value['className']), value['fields'] as Record<string, Encoded>);
      else noteInside(value['items']);
  }

  note('scene', writer.writeFields(scene));
  note('layer', writer.writeFields(scene.getLayer('')));
  for (const { name } of objects)
    note(name, writer.writeFields(scene.createObject(name, { x: 0, y: 0, layer: '' })!));
  const owner = scene.getObjects('Sprite')[0]!;
  for (const [type, Behavior] of behaviorClasses)
    note(type, writer.writeFields(new Behavior(owner as never, { name: type, type })));
  for (const [name, getState] of savedSceneStates)
    note(`scene, ${name}`, writer.writeFields(getState(scene)));
  const tasks = [new ManualTask(), new PreloadTask([]), new TaskGroup(), new WaitTask(1)];
  const examples = [...savedClasses.values()].flatMap(({ makeExample }) => makeExample?.() ?? []);
  for (const example of [...tasks, ...examples]) noteInside(writer.encode(example));

  // What all objects have is only listed for sprites.
  const isCommon = (field: string) => objects.every(({ name }) => fieldsByClass.get(name)!.has(field));
  const lines = [...fieldsByClass].map(([name, fields]) => {
    const own = [...fields].filter(
      (field) => name === 'Sprite' || !objectClasses.has(name) || !isCommon(field),
    );
    return [name, ...own.sort()].join(' ');
  });
  await expect(
    [heading, ...lines.sort()].join('\n'),
    'Saved games and online messages hold the value of each field below its name. Under another name, players would lose it with the next update of their game: give renamed fields their old names again. If fields are only new, or nobody will miss those that are gone, accept the new list with "npx vitest run --project unit savedFields -u".',
  ).toMatchFileSnapshot('savedFields.txt');
});
