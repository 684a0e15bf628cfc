/*
 * Holds a playable game as finished data, with the scene code written by hand beside it. The code
 * registers itself under "Level 1", which must stay the name of the layout, and returns the
 * function that runs in each frame. Holding Right pushes the runner, and touching coins deletes
 * them and adds 1 to the score. Space makes the runner faint for 0.5 seconds; the continuation
 * that restores it is registered once, outside the frame function, and receives the players picked
 * at the time. Lists are copied with `slice` before objects are deleted or kept for later.
 */
import type { GameData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';

/**
 * The sprites and the ground refer to an image by this name, not by its file.
 */
const image = (name: string, file: string) => ({ kind: 'image', name, file, metadata: '' });
/**
 * The images become the frames of a single looping animation, in the order given. The coin has
 * two, so its cycle lasts 2 × 0.2 = 0.4, while the runner has one and stands still. The runner is
 * 48 high and placed at y 452, so its feet are at 500, the top of the ground. The coins reach from
 * 460 to 492, within its height, so walking right is enough to collect them.
 */
const sprite = (name: string, ...images: string[]) => ({
  name,
  type: 'Sprite',
  animations: [
    {
      directions: [
        { looping: true, timeBetweenFrames: 0.2, sprites: images.map((frame) => ({ image: frame })) },
      ],
    },
  ],
});

/** A small game as the exporter writes it: a runner collects coins. */
export const smallGame: GameData = {
  properties: { name: 'Coins', windowWidth: 800, windowHeight: 600 },
  firstLayout: 'Level 1',
  variables: [{ name: 'Best', type: 'number', value: 0 }],
  resources: {
    resources: [
      image(
        'runner',
        drawing(
          48,
          48,
          '<rect x="4" y="4" width="40" height="40" rx="10" fill="#5b8cff"/><circle cx="30" cy="20" r="4" fill="#fff"/>',
        ),
      ),
      image('coin1', drawing(32, 32, '<circle cx="16" cy="16" r="14" fill="#ffc83d"/>')),
      image('coin2', drawing(32, 32, '<ellipse cx="16" cy="16" rx="6" ry="14" fill="#ffb01f"/>')),
      image(
        'ground',
        drawing(
          64,
          64,
          '<rect width="64" height="64" fill="#3f7d4e"/><rect width="64" height="12" fill="#6cc47a"/>',
        ),
      ),
    ],
  },
  layouts: [
    {
      name: 'Level 1',
      r: 32,
      v: 40,
      b: 64,
      variables: [{ name: 'Score', type: 'number', value: 0 }],
      objects: [
        sprite('Player', 'runner'),
        sprite('Coin', 'coin1', 'coin2'),
        {
          name: 'Ground',
          type: 'TiledSpriteObject::TiledSprite',
          content: { texture: 'ground', width: 64, height: 64 },
        },
        {
          name: 'ScoreText',
          type: 'TextObject::Text',
          content: {
            text: 'Score: 0',
            characterSize: 32,
            color: '255;255;255',
            isOutlineEnabled: true,
            outlineColor: '0;0;0',
            outlineThickness: 4,
          },
        },
      ],
      layers: [{ name: '' }, { name: 'HUD' }],
      instances: [
        { name: 'Ground', x: 0, y: 500, customSize: true, width: 800, height: 100 },
        { name: 'Player', x: 100, y: 452, zOrder: 2 },
        ...[250, 400, 550].map((x) => ({ name: 'Coin', x, y: 460, zOrder: 1 })),
        { name: 'ScoreText', x: 20, y: 20, layer: 'HUD' },
      ],
    },
  ],
};

/** What the code generation makes of its events. */
export const smallGameCode = `
vnrt.registerSceneCode('Level 1', (scene) => {
  const { evtTools } = vnrt;
  const score = scene.getVariables().get('Score');
  const continue1 = scene.registerContinuation('1', ({ Player = [] }) => {
    for (const player of Player) player.setOpacity(255);
  });
  return () => {
    if (evtTools.input.isKeyPressed(scene, 'Right')) {
      for (const player of scene.getLivingObjects('Player')) player.addForce(200, 0, 0);
    }
    {
      const Player = scene.getLivingObjects('Player').slice(), Coin = scene.getLivingObjects('Coin').slice();
      if (evtTools.objects.collide(new Map([['Player', Player]]), new Map([['Coin', Coin]]), false)) {
        for (const coin of Coin) coin.deleteFromScene();
        score.setNumber(score.getAsNumber() + 1);
        for (const text of scene.getLivingObjects('ScoreText')) text.setText('Score: ' + score.getAsString());
      }
    }
    if (evtTools.input.isKeyPressed(scene, 'Space') && scene.triggerOnce(1)) {
      const Player = scene.getLivingObjects('Player').slice();
      for (const player of Player) player.setOpacity(100);
      continue1(evtTools.time.wait(0.5), { Player });
    }
  };
});
`;
