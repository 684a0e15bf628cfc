/*
 * Checks which effects of a layer are enabled once a look is applied. `play` prepares a layer and
 * returns a function that applies a look and gives the names and types of the enabled effects, so
 * that the tests can compare whole outcomes. The imports without names are there for what they do
 * when they load: the tests find the tools in `evtTools` by name.
 */
import { expect, test, vi } from 'vitest';
import { evtTools, makeEffectData } from '../../engine';
import { playScene } from '../../testing/playScene';
import { lookNames } from './internal/looks';
import '../Looks/lookstools';
import './A_looks3dcommon';

/**
 * A type also serves as the name: "Skybox" becomes an effect "Skybox" of the type
 * "Scene3D::Skybox". The returned function works on the same layer at each call, so looks follow
 * one another.
 */
async function play(...types: string[]) {
  const layers = [{ name: '', effects: types.map((type) => makeEffectData(type, `Scene3D::${type}`, {})) }];
  const { scene } = await playScene([], [], { scene: { layers } });
  const { applyLook } = evtTools['looks3D'] as { applyLook(...given: unknown[]): void };
  const { effects } = scene.getLayer('');
  return (look: string, image?: string) => {
    applyLook(scene, '', look, image);
    return Object.fromEntries(
      effects.effects.filter(({ isEnabled }) => isEnabled).map(({ name, type }) => [name, type]),
    );
  };
}

test.each(lookNames)(
  '%s has the effects that events tune, and leaves nothing of the look before',
  async (look) => {
    const alone = (await play())(look);
    expect(alone).toMatchObject({
      '3D look: Sun': 'Scene3D::DirectionalLight',
      '3D look: Fog': 'Scene3D::ExponentialFog',
      '3D look: Bloom': 'Scene3D::Bloom',
    });
    // The hardest start: lights and fog of the layer's own, then a look with three extras and a
    // sky image. None of it may show in the next look.
    const apply = await play('HemisphereLight', 'LinearFog');
    apply('Underground', 'sky.png');
    expect(apply(look)).toEqual(alone);
  },
);

test('a skybox only gives way to a sky image and where no sky is seen, and an unknown look changes nothing', async () => {
  const apply = await play('Skybox', 'DepthOfField');
  // Depth of field is no sky. It stands for the effects that a look leaves alone.
  const getSkies = (effects: object) => Object.keys(effects).filter((name) => /Sky(box)?$|Depth/.test(name));
  expect(getSkies(apply('Night'))).toEqual(['Skybox', 'DepthOfField']);
  expect(getSkies((await play('Skybox'))('Underground'))).toEqual(['3D look: Sky']);
  const withImage = apply('Night', 'sky.png');
  expect(getSkies(withImage)).toEqual(['DepthOfField', '3D look: Sky']);
  // The unknown look is expected to log an error. "toString" is a name that plain objects inherit,
  // so a bare lookup in the table would find something.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  expect(apply('toString')).toEqual(withImage);
});

test.each([
  ['looks', 'Haunted'],
  ['looks3D', 'Night'],
])('events can apply a look in each frame, and nothing is made again (%s)', async (tools, look) => {
  const { scene } = await playScene([], [], {
    scene: { layers: [{ name: '', effects: [makeEffectData('Fog', 'Scene3D::LinearFog', {})] }] },
  });
  const { applyLook } = evtTools[tools] as { applyLook(...given: unknown[]): void };
  applyLook(scene, '', look);
  // This is the number before the second call, which has to leave it as it is.
  const { version } = scene.getLayer('').effects;
  applyLook(scene, '', look);
  expect(scene.getLayer('').effects.version).toBe(version);
});
