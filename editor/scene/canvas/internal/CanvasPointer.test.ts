/*
 * Drives a CanvasPointer with made-up pointer events and checks how a drag gets on with edits by
 * tools, with undo and with panning. `setUp` puts one instance into a test editor and returns
 * `send` for the events, `keys` for what is held and `editAsTool` for an edit that interrupts the
 * drag. Since the zoom is 1 and the scene starts at the canvas's corner, positions can be worked
 * out from the distance the pointer went.
 */
import { edit } from '@editor/project/edits/edit';
import { expect, test } from 'vitest';
import { makeTestEditor } from '../../testing/makeTestEditor';
import { CanvasPointer } from './CanvasPointer';

/** One instance, on a canvas whose pixels are the units of the scene. */
function setUp() {
  const { editor, instances } = makeTestEditor([{ x: 100, y: 100, customSize: true, width: 50, height: 50 }]);
  editor.view.resize(800, 600);
  editor.view.pin({ x: 0, y: 0 }, { x: 0, y: 0 }, 1);
  // CanvasPointer needs no more of an element than events, an offset, focus and pointer capture,
  // so no DOM is set up.
  const element = Object.assign(new EventTarget(), {
    getBoundingClientRect: () => ({ left: 0, top: 0 }),
    focus() {},
    setPointerCapture() {},
  });
  const keys = { space: false, ctrl: false };
  new CanvasPointer(editor, element as unknown as HTMLElement, {
    shouldMoveView: () => keys.space,
    startPainting: () => null,
    onChanged() {},
  }).listen(new AbortController().signal);
  // Every event is at y 120, so a press at x 120 lands inside the instance, which covers 100 to
  // 150 both ways. `buttons` defaults to the held left button; a release passes 0.
  const send = (type: string, clientX: number, buttons = 1) =>
    element.dispatchEvent(
      Object.assign(new Event(type), {
        ...{ pointerId: 1, button: 0, buttons, clientX, clientY: 120 },
        ctrlKey: keys.ctrl,
      }),
    );
  const { initialInstances: instancesList } = editor.target;
  const editAsTool = (change: () => void, changed: object[] = []) =>
    edit({ kind: 'instances', place: editor.target, instances: instancesList }, change, {
      origin: 'tool',
      changed,
    });
  return { editor, instance: instances[0], keys, send, editAsTool };
}

test('a tool ends the drag of what it changes or deletes, and no other', () => {
  const { editor, instance, send, editAsTool } = setUp();
  const { initialInstances: list } = editor.target;
  const other = list.insertNewInitialInstance();
  send('pointerdown', 120);
  send('pointermove', 140);
  // The drag is rolled back for this edit and then repeated, as its own instance is unchanged. So
  // the next move, 30 pixels from the press, gives 130.
  editAsTool(() => other.setX(5), [other]);
  send('pointermove', 150);
  expect(instance.x).toBe(130);
  editAsTool(() => instance.setAngle(90), [instance]);
  // The drag is over: x stays at the 100 that the rollback restored, next to the tool's angle.
  send('pointermove', 160);
  expect([instance.x, instance.angle]).toEqual([100, 90]);

  send('pointerup', 160, 0);
  send('pointerdown', 120);
  send('pointermove', 140);
  editAsTool(() => list.removeInstance(instance));
  send('pointermove', 160);
  send('pointerup', 160, 0);
  expect(list.instances).toEqual([other]);
});

test.each(['dropped', 'canceled'])(
  "copies that a drag has made so far are no part of a tool's step, and can be %s",
  (end) => {
    const { editor, instance, keys, send, editAsTool } = setUp();
    const { initialInstances: list } = editor.target;
    const readPositions = () => list.instances.map(({ x }) => x);
    keys.ctrl = true;
    send('pointerdown', 120);
    send('pointermove', 140);
    expect(readPositions()).toEqual([120, 100]);
    const found = [...list.instances];
    editAsTool(() => {
      // Inside the tool's edit the copy is gone and the instance is back at 100.
      expect(readPositions()).toEqual([100]);
      for (const each of found) each.setY(7);
      // Puts back the value it had before the edit, so the drag counts as undisturbed and goes on.
      instance.setY(100);
      list.insertNewInitialInstance().setX(5);
    }, found);
    expect(readPositions()).toEqual([120, 5, 100]);

    send(end === 'dropped' ? 'pointerup' : 'pointercancel', 140, 0);
    expect(readPositions()).toEqual(end === 'dropped' ? [120, 5, 100] : [100, 5]);
    // Only a dropped drag has made a step of its own; the undo further down takes back the tool's
    // insertion.
    if (end === 'dropped') editor.undo();
    expect(readPositions()).toEqual([100, 5]);
    editor.undo();
    expect([readPositions(), editor.canUndo()]).toEqual([[100], false]);
  },
);

test.each(['Space', 'the middle button'])('%s pans in the middle of a drag, which then goes on', (held) => {
  const { editor, instance, keys, send } = setUp();
  send('pointerdown', 120);
  send('pointermove', 140);
  keys.space = held === 'Space';
  // 5 is the left button (1) plus the middle one (4). The view follows the pointer by 100 pixels,
  // so its center goes from 400 to 500 while the instance stays at 120.
  send('pointermove', 40, keys.space ? 1 : 5);
  expect([instance.x, editor.view.getCenter().x]).toEqual([120, 500]);

  keys.space = false;
  send('pointermove', 70);
  send('pointerup', 70, 0);
  expect([instance.x, editor.view.getCenter().x]).toEqual([150, 500]);
  editor.undo();
  expect([instance.x, editor.canUndo()]).toEqual([100, false]);
});
