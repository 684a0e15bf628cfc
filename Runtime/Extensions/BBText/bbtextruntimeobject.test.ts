import { expect, test } from 'vitest';
import { moveChangedInstance } from '../../debugger/hotReload/moveChangedInstance';
import { playScene } from '../../testing/playScene';
import { BBTextRuntimeObject } from './bbtextruntimeobject';

test('a custom object can pass numbers to a rich text', async () => {
  const { scene } = await playScene([], []);
  const makeScore = (text: number) => ({ name: 'Score', type: 'BBText::BBText', content: { text } });
  const score = new BBTextRuntimeObject(scene, makeScore(3));
  const before = score.getText();
  score.updateFrom(makeScore(4));
  expect([before, score.getText()]).toEqual(['3', '4']);
});

test('a rich text follows "Visible on start" unless events have shown or hidden it', async () => {
  const { scene } = await playScene([], []);
  const makeHint = (visible: boolean) => ({ name: 'Hint', type: 'BBText::BBText', content: { visible } });
  const hints = [false, true].map(
    (hidden) => new BBTextRuntimeObject(scene, makeHint(true), { name: 'Hint', hidden }),
  );
  const look = (visible: boolean) => {
    for (const hint of hints) hint.updateFrom(makeHint(visible));
    return hints.map((hint) => hint.isHidden());
  };
  expect([look(false), look(true), look(false)]).toEqual([
    [true, true],
    [false, true],
    [true, true],
  ]);
  hints[0]!.hide(false);
  expect(look(false)).toEqual([false, true]);
});

test('a running rich text takes over how visible it and its instance are in the editor', async () => {
  const { scene } = await playScene([], []);
  const makeHint = (opacity: number) => ({ name: 'Hint', type: 'BBText::BBText', content: { opacity } });
  const faint = { name: 'Hint', opacity: 51, hidden: true };
  const hint = new BBTextRuntimeObject(scene, makeHint(255), faint);
  hint.updateFrom(makeHint(100));
  const look = () => [hint.getOpacity(), hint.isHidden()];
  expect(look()).toEqual([20, true]);
  moveChangedInstance(hint, faint, { name: 'Hint' });
  expect(look()).toEqual([100, false]);
});
