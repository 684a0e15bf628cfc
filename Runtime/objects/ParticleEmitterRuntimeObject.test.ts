import { expect, test } from 'vitest';
import { playScene } from '../testing/playScene';
import type { ParticleEmitterRuntimeObject } from './ParticleEmitterRuntimeObject';

test.each([1e8, Number.POSITIVE_INFINITY])('a flow of %d leaves the game playable', async (flow) => {
  const content = { flow: 0, maxParticleNb: flow };
  const { scene, run } = await playScene(
    [{ name: 'Spray', type: 'ParticleSystem::ParticleEmitter', content }],
    [{ name: 'Spray', x: 0, y: 0 }],
  );
  const [emitter] = scene.getObjects('Spray') as ParticleEmitterRuntimeObject[];
  emitter!.setFlow(flow);
  run(2);
  expect(emitter!.particles).toHaveLength(100_000);
});

test('an emitter goes on after a flow that was no number', async () => {
  const content = { flow: 0, maxParticleNb: 10 };
  const { scene, run } = await playScene(
    [{ name: 'Spray', type: 'ParticleSystem::ParticleEmitter', content }],
    [{ name: 'Spray', x: 0, y: 0 }],
  );
  const [emitter] = scene.getObjects('Spray') as ParticleEmitterRuntimeObject[];
  emitter!.setFlow(Number.NaN);
  run(1);
  emitter!.setFlow(600);
  run(2);
  expect(emitter!.particles).toHaveLength(10);
});

test('a stopped emitter runs out of particles, and can start again', async () => {
  const content = {
    tank: -1,
    particleLifeTimeMin: 0.1,
    particleLifeTimeMax: 0.1,
    destroyWhenNoParticles: true,
  };
  const { scene, run } = await playScene(
    [{ name: 'Fire', type: 'ParticleSystem::ParticleEmitter', content }],
    [{ name: 'Fire', x: 0, y: 0 }],
  );
  const [emitter] = scene.getObjects('Fire') as ParticleEmitterRuntimeObject[];
  const seen = [];
  for (const act of [
    'startEmission',
    'stopEmission',
    'startEmission',
    'stopEmission',
    'recreateParticles',
  ] as const) {
    emitter![act]();
    run(10);
    seen.push([emitter!.particles.length > 0, emitter!.hasNoMoreParticles()]);
  }
  expect(seen).toEqual([
    [true, false],
    [false, true],
    [true, false],
    [false, true],
    [true, false],
  ]);
  expect(scene.getObjects('Fire')).toHaveLength(1);
});
