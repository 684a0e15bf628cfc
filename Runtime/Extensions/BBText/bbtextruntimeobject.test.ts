import { expect, test } from 'vitest';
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
