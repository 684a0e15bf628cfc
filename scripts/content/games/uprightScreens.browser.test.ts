/*
 * Opens four exported games at the size of an upright phone and checks that no text outside the
 * base layer is cut off at the left or right. The script runs inside the page, where it measures
 * each text as drawn, places it by its alignment and returns the contents of those that stick out.
 * A failure therefore names the texts.
 */
import { closeBrowser } from '@core/testing/openPage';
import { playFolder } from '@core/testing/playProject';
import { afterAll, expect, test } from 'vitest';

afterAll(closeBrowser);

/** The texts of the first scene that stick out of the screen. Signs in the level are passed by. */
const findCutTexts = `(() => {
  const { game } = gamePage;
  const scene = game.getSceneStack().getCurrentScene();
  const width = game.getResolutionWidth();
  // What is written there when all nuts are found.
  for (const text of scene.getObjects('ResultText')) text.setText('All nuts found!');
  return [...game.data.objects, ...scene.data.objects]
    .filter(({ type }) => type === 'TextObject::Text')
    .flatMap(({ name }) => scene.getObjects(name))
    .filter(({ layer }) => layer !== '')
    .filter((text) => {
      const drawn = text.renderer.measure().width * text.getScaleX();
      const side = { left: 0, center: 0.5, right: 1 }[text.getTextAlignment()];
      const left = scene.getLayer(text.layer).toScreen(text.x, text.y).x + (text.getWidth() - drawn) * side;
      return left < 0 || left + drawn > width;
    })
    .map((text) => text.getText());
})()`;

test.each(['airfield-drift', 'rooftop-robots', 'cloud-hopper', 'meteor-watch'])(
  'all texts of %s fit on a phone that is held upright',
  async (slug) => {
    const game = await playFolder(`dist/www/templates/${slug}/game/export`);
    await game.resize(360, 740);
    // The events that adapt the game area and the texts need some frames to react to the new size.
    await game.run(3);
    expect(await game.page.evaluate(findCutTexts)).toEqual([]);
    expect(game.messages).toEqual([]);
    await game.close();
  },
);
