import { expect, test, vi } from 'vitest';
import { EffectList } from '../effects/EffectList';
import { FilterList, registerFilter } from './FilterList';

test('what is no effect, or fails, keeps neither the game nor other effects from being drawn', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const destroyed: string[] = [];
  registerFilter('Test::Effect', () => {
    const filter = { name: '', padding: 400, destroy: () => destroyed.push(filter.name) };
    return {
      filter: filter as never,
      apply({ name }) {
        filter.name = name;
        if (name === 'Broken') throw new Error('This effect has no color.');
      },
      update() {
        if (filter.name === 'Late') throw new Error('This effect has no time.');
      },
    };
  });
  const effects = new EffectList(
    ['Broken', 'Late', 'Glow'].map((name) => ({ name, effectType: 'Test::Effect' })),
  );
  effects.effects.unshift('sent by another player' as never);
  const target = { owner: { effects, getElapsedTime: () => 16 }, view: { filters: [], once() {} } };
  const renderer = { game: { isPaused: () => false } };
  expect(() => new FilterList(renderer as never, target as never).update()).not.toThrow();
  // No graphics card draws a picture of any size.
  const shown = [
    { name: 'Late', padding: 400 },
    { name: 'Glow', padding: 100 },
  ];
  expect([target.view.filters, destroyed]).toMatchObject([shown, ['Broken']]);
});
