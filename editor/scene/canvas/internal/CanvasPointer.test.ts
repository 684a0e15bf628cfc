import { edit } from '@editor/project/edits/edit';
import { expect, test } from 'vitest';
import { makeTestEditor } from '../../testing/makeTestEditor';
import { CanvasPointer } from './CanvasPointer';

/** One instance, on a canvas whose pixels are the units of the scene. */
function setUp() {
  const { editor, instances } = makeTestEditor([{ x: 100, y: 100, customSize: true, width: 50, height: 50 }]);
  editor.view.resize(800, 600);
  editor.view.pin({ x: 0, y: 0 }, { x: 0, y: 0 }, 1);
  const element = Object.assign(new EventTarget(), {
    getBoundingClientRect: () => ({ left: 0, top: 0 }),
    focus() {},
    setPointerCapture() {},
  });
  const keys = { space: false };
  new CanvasPointer(editor, element as unknown as HTMLElement, {
    shouldMoveView: () => keys.space,
    startPainting: () => null,
    onChanged() {},
  }).listen(new AbortController().signal);
  const send = (type: string, clientX: number, buttons = 1) =>
    element.dispatchEvent(
      Object.assign(new Event(type), { pointerId: 1, button: 0, buttons, clientX, clientY: 120 }),
    );
  return { editor, instance: instances[0], keys, send };
}

test('a tool ends the drag of what it changes or deletes, and no other', () => {
  const { editor, instance, send } = setUp();
  const { initialInstances: list } = editor.target;
  const other = list.insertNewInitialInstance();
  const target = { kind: 'instances', place: editor.target, instances: list } as const;
  const editAsTool = (change: () => void, changed: object[] = []) =>
    edit(target, change, { origin: 'tool', changed });
  send('pointerdown', 120);
  send('pointermove', 140);
  editAsTool(() => other.setX(5), [other]);
  send('pointermove', 150);
  expect(instance.x).toBe(130);
  editAsTool(() => instance.setAngle(90), [instance]);
  send('pointermove', 160);
  expect(instance.x).toBe(100);

  send('pointerup', 160, 0);
  send('pointerdown', 120);
  send('pointermove', 140);
  editAsTool(() => list.removeInstance(instance));
  send('pointermove', 160);
  send('pointerup', 160, 0);
  expect(list.instances).toEqual([other]);
});

test.each(['Space', 'the middle button'])('%s pans in the middle of a drag, which then goes on', (held) => {
  const { editor, instance, keys, send } = setUp();
  send('pointerdown', 120);
  send('pointermove', 140);
  keys.space = held === 'Space';
  send('pointermove', 40, keys.space ? 1 : 5);
  expect([instance.x, editor.view.getCenter().x]).toEqual([120, 500]);

  keys.space = false;
  send('pointermove', 70);
  send('pointerup', 70, 0);
  expect([instance.x, editor.view.getCenter().x]).toEqual([150, 500]);
  editor.undo();
  expect([instance.x, editor.canUndo()]).toEqual([100, false]);
});
