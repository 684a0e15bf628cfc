import type { EffectData } from '@core/tables/savedFormat';
import { expect, test } from 'vitest';
import { box, playScene } from '../../../testing/playScene';
import { createSave } from './createSave';
import { restoreSave } from './restoreSave';

const effect = (name: string): EffectData => ({ name, effectType: 'Effects::Sepia' });

test('effects that are newer than a save stay', async () => {
  const play = (...effects: EffectData[]) =>
    playScene([{ ...box('Hero', 10, 10), effects }], [{ name: 'Hero' }], {
      scene: { layers: [{ name: '', effects }] },
    });
  const old = await play(effect('Old'));
  old.scene.getLayer('').effects.setEnabled('Old', false);
  const save = JSON.stringify(createSave(old.game, ['default']));

  const { game, scene } = await play(effect('New'), effect('Old'));
  await restoreSave(game, JSON.parse(save), ['default'], false);
  const look = ({ effects }: { effects: { effects: { name: string; isEnabled: boolean }[] } }) =>
    effects.effects.map(({ name, isEnabled }) => `${name}: ${isEnabled}`);
  expect([scene.getLayer(''), scene.getObjects('Hero')[0]!].map(look)).toEqual([
    ['Old: false', 'New: true'],
    ['Old: true', 'New: true'],
  ]);
});
