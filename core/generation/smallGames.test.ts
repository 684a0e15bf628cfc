import * as runtime from '@runtime/engine';
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { DiagnosticReport } from '../project/DiagnosticReport';
import type { JsonRecord } from '../serialization/json';
import { action, condition, once, when } from '../testing/writeEvents';
import { generateSceneCode } from './generateSceneCode';

/* Games as beginners write them, played without a page. */

const vn = createCoreLibrary();

/** Begins with the first scene. */
async function play(layouts: (JsonRecord & { name: string })[]) {
  const project = new vn.Project();
  project.load({ layouts });
  for (const layout of project.layouts)
    new Function('vnrt', generateSceneCode(project, layout, new DiagnosticReport()).code)(runtime);
  const game = new runtime.RuntimeGame({ layouts });
  await game.start();
  // The other scenes load in the background.
  await new Promise((done) => setTimeout(done));
  const run = (frames: number) => {
    for (let frame = 0; frame < frames; frame++) game.step(1000 / 60);
  };
  return { game, run, getScene: () => game.getSceneStack().getCurrentScene()! };
}

test.each([
  ['with "trigger once"', [once()]],
  ['without it', []],
])('the key that opens a menu closes it the next time, %s', async (_, more) => {
  const escape = [condition('KeyFromTextPressed', '"Escape"'), ...more];
  const { game, run, getScene } = await play([
    { name: 'Level', events: [when(escape, [action('PushScene', '"Menu"')])] },
    { name: 'Menu', events: [when(escape, [action('PopScene')])] },
  ]);
  const seen: string[] = [];
  for (let time = 0; time < 3; time++) {
    // The browser reports it again while it is held.
    for (let part = 0; part < 2; part++) {
      game.input.onKeyPressed(27, 'Escape');
      run(5);
      seen.push(getScene().getName());
    }
    game.input.onKeyReleased(27, 'Escape');
    run(5);
  }
  expect(seen).toEqual(['Menu', 'Menu', 'Level', 'Level', 'Menu', 'Menu']);
});

test('an object and a variable can have the same name', async () => {
  const { run, getScene } = await play([
    {
      name: 'Table',
      objects: [{ name: 'Deck', type: 'TiledSpriteObject::TiledSprite' }],
      variables: [
        { name: 'Deck', type: 'array', children: [{ type: 'number', value: 7 }] },
        { name: 'Drawn', type: 'number', value: 0 },
      ],
      events: [when([], [action('SetNumberVariable', 'Drawn', '=', 'Deck[0]')])],
    },
  ]);
  run(1);
  expect(getScene().getVariables().get('Drawn').getAsNumber()).toBe(7);
});
