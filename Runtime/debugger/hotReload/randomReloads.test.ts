import type { GameData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import { expect, test } from 'vitest';
import '../../Extensions/3D/Cube3DRuntimeObject';
import '../../Extensions/BBText/bbtextruntimeobject';
import { EventsBasedBehavior } from '../../behaviors/EventsBasedBehavior';
import { makeEffectData } from '../../effects/EffectList';
import { registerBehavior } from '../../registry';
import type { RuntimeScene } from '../../scene/RuntimeScene';
import { playScene } from '../../testing/playScene';
import type { VariablesContainer } from '../../variables/VariablesContainer';
import { hotReload } from './hotReload';

registerBehavior('Tides::Float', EventsBasedBehavior);

type Random = (count: number) => number;

const contents: Record<string, (random: Random) => object> = {
  Sprite: (random) => ({ animations: ['Idle', 'Run'].slice(random(2)).map((name) => ({ name })) }),
  'TiledSpriteObject::TiledSprite': (random) => ({
    content: { width: 9 + random(3), height: 9 + random(3) },
  }),
  'TextObject::Text': (random) => ({ content: { text: `${random(9)}`, characterSize: 9 + random(3) } }),
  'BBText::BBText': (random) => ({
    content: { text: `${random(9)}`, opacity: random(255), visible: random(2) > 0 },
  }),
  'Scene3D::Cube3DObject': (random) => ({ content: { width: 9, height: 9, depth: 9 + random(3) } }),
};

/** Makes parts of a scene, each a little different from the last one of its kind. */
function makeParts(random: Random) {
  let lastId = 0;
  const maybe = <Part>(part: () => Part): Part[] => (random(2) ? [part()] : []);
  const makeVariables = () =>
    ['Life', 'Wind'].flatMap((name) => maybe(() => ({ name, type: 'number' as const, value: random(9) })));
  const makeFloat = () => ({ name: 'Float', type: 'Tides::Float', content: { Draft: `${random(3)}` } });
  const makeEffects = () => maybe(() => makeEffectData('Night', 'Effects::Night', { intensity: random(3) }));
  return {
    makeVariables,
    makeObject(name: string, persistentUuid = `${++lastId}`): ObjectData {
      const type = Object.keys(contents)[random(5)]!;
      const [variables, behaviors, effects] = [makeVariables(), maybe(makeFloat), makeEffects()];
      return { name, persistentUuid, type, variables, behaviors, effects, ...contents[type]!(random) };
    },
    makeInstance: (name: string, persistentUuid = `${++lastId}`): InstanceData => ({
      ...{ name, persistentUuid, x: random(99), y: random(99), angle: random(2) * 45, zOrder: random(5) },
      layer: random(2) ? '' : 'Sky',
      ...(random(3) === 0 && { customSize: true, width: 5 + random(50), height: 5 + random(50) }),
      ...(random(3) === 0 && { opacity: random(255), hidden: true, flippedX: true }),
      ...(random(3) === 0 && { initialVariables: makeVariables(), behaviorOverridings: [makeFloat()] }),
    }),
    makeLayer: (name: string) => ({ name, visibility: random(3) > 0, effects: makeEffects() }),
  };
}

const readVariables = (variables: VariablesContainer) =>
  ['Life', 'Wind'].map((name) => variables.has(name) && variables.get(name).getAsNumber());
const describeScene = (scene: RuntimeScene) => ({
  variables: readVariables(scene.getVariables()),
  layers: ['', 'Sky'].map((name) => [scene.getLayer(name).isVisible(), scene.getLayer(name).effects.effects]),
  objects: scene
    .getAllInstances()
    .map((object) => [
      ...[object.persistentUuid, object.name, object.type, object.x, object.y, object.angle, object.zOrder],
      ...[object.layer, object.getOpacity(), object.isHidden(), object.isFlippedX()],
      ...[
        object.getWidth(),
        object.getHeight(),
        readVariables(object.getVariables()),
        object.effects.effects,
      ],
      object.behaviors.map((behavior) => (behavior as EventsBasedBehavior).getProperty('Draft')),
    ])
    .sort(([one], [other]) => Number(one) - Number(other)),
});

test('a game that was reloaded after any edits is the same as one that starts', async () => {
  for (let seed = 1; seed <= 50; seed++) {
    let state = seed * 7919;
    const random = (count: number) => {
      state = (state * 48271) % 2147483647;
      return state % count;
    };
    const { makeObject, makeInstance, makeLayer, makeVariables } = makeParts(random);
    const names = ['Hero', 'Gull', 'Crab'];
    const start = {
      layers: [makeLayer(''), makeLayer('Sky')],
      objects: names.map((name) => makeObject(name)),
      instances: Array.from({ length: 5 }, () => makeInstance(names[random(3)]!)),
      variables: makeVariables(),
    };
    const change = (scene: typeof start) => {
      const [index, at] = [random(3), random(scene.instances.length + 1)];
      const { name, persistentUuid } = scene.objects[index]!;
      const instance = scene.instances[at];
      const operation = random(7);
      if (operation === 0) scene.objects[index] = makeObject(name, persistentUuid);
      else if (operation === 1) scene.layers = ['', 'Sky'].slice(0, 1 + random(2)).map(makeLayer);
      else if (operation === 2) scene.variables = makeVariables();
      else if (operation === 3) {
        // It may be that of another object, which then gets this one's.
        const newName = random(2) ? `${name}${random(9)}` : scene.objects[random(3)]!.name;
        for (const each of [...scene.objects, ...scene.instances])
          if (each.name === name) each.name = newName;
          else if (each.name === newName) each.name = name;
      } else if (!instance) scene.instances.push(makeInstance(name));
      else if (operation === 4) scene.instances.splice(at, 1);
      else scene.instances[at] = makeInstance(instance.name, instance.persistentUuid);
      if (!scene.layers[1]) for (const each of scene.instances) each.layer = '';
    };
    const { game, scene } = await playScene(start.objects, start.instances, { scene: start });
    for (let round = 0; round < 5; round++) {
      const projectData: GameData = structuredClone(game.data);
      for (let count = random(3); count >= 0; count--) change(projectData.layouts![0] as typeof start);
      const request = { shouldReloadResources: false, projectData, runtimeGameOptions: {} };
      const made = scene.createObject(scene.data.objects![0]!.name, { layer: 'Sky' })!;
      expect(await hotReload(game, request)).toEqual([]);
      expect(made.wasDeleted() || scene.hasLayer(made.layer), `seed ${seed}`).toBe(true);
      made.deleteFromScene();
    }
    const { objects = [], instances = [], ...others } = structuredClone(game.data.layouts![0]!);
    const fresh = await playScene(objects, instances, { scene: others });
    expect(describeScene(scene), `seed ${seed}`).toEqual(describeScene(fresh.scene));
  }
});
