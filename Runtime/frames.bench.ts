import type { GameData, InstanceData, SceneData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import type { Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { objects, painting } from './testing/extensionObjects';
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
  // On the page, like that of the game: calls to a canvas that nobody sees are cheaper.
  canvas.style.cssText = 'position: absolute; top: 0; left: 0; width: 50%';
  document.body.append(canvas);
  const texture = gamePage.game.renderer.images.get('ball');
  const stage = new Container();
  const make = (count, shift) => Array.from({ length: count }, (_, i) => {
    const sprite = new Sprite(texture);
    sprite.position.set((i * 37) % 1250, (i * 91 + shift) % 690);
    return stage.addChild(sprite);
  });
`;

/** By then, the browser has compiled what they run, and the game has built all of its map. */
const warmUp = `{
  const { drawElements } = WebGL2RenderingContext.prototype;
  // Rendering hundreds of frames would take minutes.
  WebGL2RenderingContext.prototype.drawElements = () => {};
  const start = performance.now();
  while (performance.now() < start + 2000) {
    gamePage.runFrame(16);
    runByHand();
  }
  WebGL2RenderingContext.prototype.drawElements = drawElements;
}`;

/** Milliseconds of the two frames, and of their scripts alone. Reading a pixel waits until they are rendered. */
const runInTurns = `(() => {
  const measure = (run, gl) => {
    const start = performance.now();
    run();
    const script = performance.now() - start;
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return { script, frame: performance.now() - start };
  };
  const turns = [() => measure(() => gamePage.runFrame(16), gamePage.canvas.getContext('webgl2')), () => measure(runByHand, window.gl)];
  // Whichever goes first finds the caches cold.
  window.isReversed = !window.isReversed;
  return isReversed ? turns.reverse().map((turn) => turn()).reverse() : turns.map((turn) => turn());
})()`;

type Times = Record<'frame' | 'script', number>;

/** The clock of a page ticks every 0.1 ms, about as long as a light frame takes, unless the page is isolated. */
async function useFineClock(page: Page): Promise<void> {
  const isolation = {
    'cross-origin-opener-policy': 'same-origin',
    'cross-origin-embedder-policy': 'require-corp',
  };
  await page.route(page.url(), async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, headers: { ...response.headers(), ...isolation } });
  });
  await page.reload();
  await page.waitForFunction('crossOriginIsolated && window.gamePage');
}

/** The mean of the middle half: as robust as a median, but finer than the clock. */
function getTypical(numbers: number[]): number {
  const middle = numbers.sort((a, b) => a - b).slice(numbers.length / 4, (numbers.length * 3) / 4);
  return middle.reduce((sum, number) => sum + number, 0) / middle.length;
}

interface Comparison {
  /** How many there are of each sprite, by its name. */
  counts?: Record<string, number>;
  /** Replaces parts of their scene. */
  scene?: Partial<SceneData>;
  scripts?: string[];
  code: string;
  /** Sets `window.runByHand`: one frame of the scene as somebody would write it for the renderer alone. */
  byHand: string;
}

async function compare(
  name: string,
  canvas: Canvas,
  { counts = {}, scene, scripts, code, byHand }: Comparison,
): Promise<void> {
  const data = makeGame(canvas, counts);
  Object.assign(data.layouts![0]!, scene);
  const game = await openGame({ data, scripts, code, ...canvas });
  await useFineClock(game.page);
  // Only what is measured runs.
  await game.page.evaluate('gamePage.requestFrame = () => {}');
  await game.page.evaluate(`(async () => { ${startByHand(canvas)} ${byHand} })()`);
  await game.page.evaluate(warmUp);
  const ours: Times[] = [];
  const others: Times[] = [];
  bench(
    `a frame of each: ${name}`,
    async () => {
      const [our, other] = await game.page.evaluate<[Times, Times]>(runInTurns);
      ours.push(our);
      others.push(other);
    },
    {
      iterations: 50,
      time: 3000,
      teardown: (_, mode) => {
        if (mode !== 'run') return;
        for (const part of ['frame', 'script'] as const) {
          const [our, other] = [ours, others].map((all) => getTypical(all.map((times) => times[part]))) as [
            number,
            number,
          ];
          const times = `${our.toFixed(2)} ms, by hand ${other.toFixed(2)} ms`;
          console.log(`${name}, ${part}: ${times}, ${(our / other).toFixed(2)} times as long`);
        }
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
  const [ball] = makeGame(canvas, { Ball: 0 }).layouts![0]!.objects!;
  await compare(`5,000 running tweens${where}`, canvas, {
    counts: { Ball: 5000 },
    scene: { objects: [{ ...ball!, behaviors: [{ name: 'Tween', type: 'Tween::TweenBehavior' }] }] },
    scripts: ['TweenManager', 'tweenruntimebehavior'].map((name) => `Extensions/TweenBehavior/${name}.js`),
    code: `vnrt.registerSceneCode('Scene', (scene) => {
      scene.getLivingObjects('Ball').forEach((ball, i) => {
        const tweens = ball.getBehavior('Tween');
        if (i % 2) tweens.addPositionTween('move', 640, 360, 'easeOutQuad', 600, false);
        else tweens.addPositionXTween('move', 640, 'easeOutSine', 600, false);
      });
      return () => {};
    });`,
    byHand: `const easeOutQuad = (time) => 1 - (1 - time) ** 2, easeOutSine = (time) => Math.sin((time * Math.PI) / 2);
    const tweens = make(5000, 52).map((ball, i) => ({
      ball, x: ball.x, y: ball.y, movesY: i % 2 === 1, ease: i % 2 ? easeOutQuad : easeOutSine, elapsed: 0, duration: 600,
    }));
    window.runByHand = () => {
      for (const tween of tweens) {
        tween.elapsed += 0.016;
        const part = tween.ease(Math.min(1, tween.elapsed / tween.duration));
        tween.ball.x = tween.x + (640 - tween.x) * part;
        if (tween.movesY) tween.ball.y = tween.y + (360 - tween.y) * part;
      }
      renderer.render(stage);
    };`,
  });
  await compare(`a scrolling map of 256 by 256 tiles${where}`, canvas, {
    scene: {
      objects: [
        { ...objects.Painted, content: { atlasImage: 'ball', columnCount: 1, rowCount: 1, tileSize: 16 } },
      ],
      instances: [{ name: 'Painted', stringProperties: painting(Array(256).fill(Array(256).fill(0))) }],
    },
    scripts: [
      'collision/TransformedTileMap',
      'AbstractTileMapRuntimeObject',
      'simpletilemapruntimeobject',
      'tilemapruntimeobject-renderer',
      'helper/TileMapHelper',
    ].map((name) => `Extensions/TileMap/${name}.js`),
    code: `vnrt.registerSceneCode('Scene', (scene) => {
      let left = 0;
      return () => {
        left = (left + 5) % 2800;
        scene.getLayer('').setCameraX(left + ${canvas.width / 2});
        scene.getLayer('').setCameraY(left + ${canvas.height / 2});
      };
    });`,
    byHand: `const positions = [], uvs = [], indices = [];
    for (let tile = 0; tile < 32 * 32; tile++) {
      for (const [x, y] of [[0, 0], [1, 0], [0, 1], [1, 1]]) {
        positions.push((tile % 32 + x) * 16, ((tile >> 5) + y) * 16);
        uvs.push(x, y);
      }
      indices.push(...[0, 1, 2, 1, 3, 2].map((corner) => tile * 4 + corner));
    }
    for (let chunk = 0; chunk < 64; chunk++) {
      const geometry = new vnrt.pixi.MeshGeometry({ positions: new Float32Array(positions), uvs: new Float32Array(uvs), indices: new Uint32Array(indices) });
      stage.addChild(new vnrt.pixi.Mesh({ geometry, texture, x: (chunk % 8) * 512, y: (chunk >> 3) * 512 }));
    }
    let left = 0;
    window.runByHand = () => {
      left = (left + 5) % 2800;
      stage.position.set(-left, -left);
      for (const chunk of stage.children)
        chunk.visible = chunk.x < left + ${canvas.width} && chunk.x + 512 > left && chunk.y < left + ${canvas.height} && chunk.y + 512 > left;
      renderer.render(stage);
    };`,
  });
});
