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
