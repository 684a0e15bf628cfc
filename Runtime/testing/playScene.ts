import type { GameData, InstanceData, ObjectData, SceneData } from '@core/tables/savedFormat';
import '../engine';
import { RuntimeGame } from '../game/RuntimeGame';
import { registerSceneCode, type SceneCode } from '../registry';
import type { RuntimeScene } from '../scene/RuntimeScene';

export interface PlayedScene {
  game: RuntimeGame;
  scene: RuntimeScene;
  /** Steps frames of a 60th of a second. */
  run(frames: number): void;
}

/** Plays a scene headless, with the same rules. */
export async function playScene(
  objects: ObjectData[],
  instances: InstanceData[],
  { data = {}, scene = {}, code }: { data?: GameData; scene?: Partial<SceneData>; code?: SceneCode } = {},
): Promise<PlayedScene> {
  registerSceneCode('Scene', code ?? (() => () => {}));
  const layouts = [{ name: 'Scene', objects, instances, layers: [{ name: '' }], ...scene }];
  const game = new RuntimeGame({ ...data, layouts: [...layouts, ...(data.layouts ?? [])] });
  await game.start();
  // The other scenes load in the background.
  await new Promise((done) => setTimeout(done));
  const run = (frames: number) => {
    for (let frame = 0; frame < frames; frame++) game.step(1000 / 60);
  };
  return { game, scene: game.getSceneStack().getCurrentScene()!, run };
}

/** An object that is a plain rectangle. */
export const box = (
  name: string,
  width: number,
  height: number,
  ...behaviors: ObjectData['behaviors'] & {}
): ObjectData => ({
  name,
  type: 'TiledSpriteObject::TiledSprite',
  content: { width, height },
  behaviors,
});
