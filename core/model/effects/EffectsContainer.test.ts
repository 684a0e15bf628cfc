/*
 * Checks that a list of effects survives saving and loading, and that a failed load changes
 * nothing.
 */
import { expect, test } from 'vitest';
import { EffectsContainer } from './EffectsContainer';

test('effects keep their order, parameters and places when saved and loaded', () => {
  const effects = new EffectsContainer();
  // Position 99 falls back to the end and -1 to the front, so the list becomes Sepia, Blur, Glow.
  // Moving index 0 to 2 then gives Blur, Glow, Sepia.
  effects.insertNewEffect('Glow', 99).setDoubleParameter('strength', 0.5);
  effects.insertNewEffect('Sepia', -1).setEnabled(false);
  effects.insertNewEffect('Blur', 1).setStringParameter('quality', 'high');
  effects.moveEffect(0, 2);

  const copy = new EffectsContainer();
  copy.load(JSON.parse(JSON.stringify(effects.save())));
  expect(copy.effects.map((effect) => effect.name)).toEqual(['Blur', 'Glow', 'Sepia']);
  expect(copy.save()).toEqual(effects.save());
});

test('damaged data reports its path, and leaves the effects unchanged', () => {
  const effects = new EffectsContainer();
  effects.insertNewEffect('Glow', 0);
  // The first item is valid, so a load that replaced effects one by one would already have lost
  // Glow when the second one fails.
  const damaged = [{ name: 'Blur' }, { name: 'Sepia', doubleParameters: { amount: 'much' } }];
  expect(() => effects.load(damaged)).toThrow(
    '[1].doubleParameters.amount: should be a number, but is a string',
  );
  expect(effects.hasEffectNamed('Glow')).toBe(true);
});
