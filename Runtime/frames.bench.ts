import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { afterAll, bench, describe } from 'vitest';
import type { GameData, InstanceData } from './data';
import { openGame } from './testing/openGame';

/**
 * How long frames take, beside the same scene written by hand on the 2D renderer. Both play in one page, a frame of
 * each in turn, so that other load affects both equally; a line for each says how they compare. Without a GPU,
 * rendering takes nearly all of the time: a tiny canvas reveals the time of the scripts.
 */
const canvases: [name: string, Canvas][] = [
  ['', { width: 1280, height: 720 }],
  [' (on a stamp)', { width: 64, height: 36 }],
];
interface Canvas {
  width: number;
  height: number;
}

const makeGame = (canvas: Canvas, counts: Record<string, number>): GameData => {
  const instances: InstanceData[] = [];
  for (const [name, count] of Object.entries(counts))
    for (let i = 0; i < count; i++)
      instances.push({ name, x: (i * 37) % 1250, y: (i * 91 + name.length * 13) % 690 });
  const animations = [{ directions: [{ sprites: [{ image: 'ball' }] }] }];
  return {
    properties: { windowWidth: canvas.width, windowHeight: canvas.height },
    resources: {
      resources: [
        { kind: 'image', name: 'ball', file: drawing(16, 16, '<circle cx="8" cy="8" r="8" fill="#48f"/>') },
      ],
    },
    layouts: [
      {
        name: 'Scene',
        objects: Object.keys(counts).map((name) => ({ name, type: 'Sprite', animations })),
        layers: [{ name: '' }],
        instances,
      },
    ],
  };
};

const startByHand = ({ width, height }: Canvas) => `
  const { Container, Sprite, WebGLRenderer, Texture } = vnrt.pixi;
  const canvas = document.createElement('canvas');
  const renderer = new WebGLRenderer();
  await renderer.init({ canvas, width: ${width}, height: ${height} });
  window.gl = canvas.getContext('webgl2');
  const texture = gamePage.game.renderer.images.get('ball');
  const stage = new Container();
  const make = (count, shift) => Array.from({ length: count }, (_, i) => {
    const sprite = new Sprite(texture);
    sprite.position.set((i * 37) % 1250, (i * 91 + shift) % 690);
    return stage.addChild(sprite);
  });
`;

/** Milliseconds of the two frames. Reading a pixel waits until they are rendered. */
const runInTurns = `(() => {
  const measure = (run, gl) => {
    const start = performance.now();
    run();
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return performance.now() - start;
  };
  return [measure(() => gamePage.runFrame(16), gamePage.canvas.getContext('webgl2')), measure(runByHand, window.gl)];
})()`;

const median = (numbers: number[]): number => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

/** `byHand` sets `window.runByHand`: one frame of the scene as somebody would write it for the renderer alone. */
async function compare(
  name: string,
  canvas: Canvas,
  { counts, code, byHand }: { counts: Record<string, number>; code: string; byHand: string },
): Promise<void> {
  const game = await openGame({ data: makeGame(canvas, counts), code, ...canvas });
  // Only what is measured runs.
  await game.page.evaluate('gamePage.requestFrame = () => {}');
  await game.page.evaluate(`(async () => { ${startByHand(canvas)} ${byHand} })()`);
  const ours: number[] = [];
  const others: number[] = [];
  bench(
    `a frame of each: ${name}`,
    async () => {
      const [our, other] = await game.page.evaluate<[number, number]>(runInTurns);
      ours.push(our);
      others.push(other);
    },
    {
      iterations: 50,
      teardown: (_, mode) => {
        if (mode !== 'run') return;
        const [our, other] = [median(ours), median(others)];
        const times = `${our.toFixed(1)} ms, by hand ${other.toFixed(1)} ms`;
        console.log(`${name}: ${times}, ${(our / other).toFixed(2)} times as long`);
      },
    },
  );
}

afterAll(closeBrowser);

describe.each(canvases)('frames%s', async (where, canvas) => {
  await compare(`10,000 moving sprites${where}`, canvas, {
    counts: { Ball: 10_000 },
    code: `vnrt.registerSceneCode('Scene', (scene) => {
      return () => {
        for (const ball of scene.getLivingObjects('Ball').slice()) ball.setX(ball.getX() > 1280 ? 0 : ball.getX() + 2);
        for (const ball of scene.getLivingObjects('Ball').slice()) ball.setY(ball.getY() > 720 ? 0 : ball.getY() + 1);
      };
    });`,
    byHand: `const balls = make(10000, 52);
    window.runByHand = () => {
      for (const ball of balls) {
        ball.x = ball.x > 1280 ? 0 : ball.x + 2;
        ball.y = ball.y > 720 ? 0 : ball.y + 1;
      }
      renderer.render(stage);
    };`,
  });
  await compare(`1,000 against 1,000 collisions${where}`, canvas, {
    counts: { Ball: 1000, Rock: 1000 },
    code: `vnrt.registerSceneCode('Scene', (scene) => {
      return () => {
        for (const ball of scene.getLivingObjects('Ball').slice()) ball.setX(ball.getX() > 1280 ? 0 : ball.getX() + 2);
        const Ball = scene.getLivingObjects('Ball').slice(), Rock = scene.getLivingObjects('Rock').slice();
        for (const ball of scene.getLivingObjects('Ball').slice()) ball.setOpacity(100);
        if (vnrt.evtTools.objects.collide(new Map([['Ball', Ball]]), new Map([['Rock', Rock]]), false))
          for (const ball of Ball) ball.setOpacity(255);
      };
    });`,
    byHand: `const balls = make(1000, 52), rocks = make(1000, 52 + 7);
    window.runByHand = () => {
      for (const ball of balls) {
        ball.x = ball.x > 1280 ? 0 : ball.x + 2;
        ball.alpha = 0.4;
      }
      for (const ball of balls)
        for (const rock of rocks)
          if (ball.x < rock.x + 16 && ball.x + 16 > rock.x && ball.y < rock.y + 16 && ball.y + 16 > rock.y)
            ball.alpha = 1;
      renderer.render(stage);
    };`,
  });
});
