import { expect, test, vi } from 'vitest';
import { EffectList } from '../effects/EffectList';
import { FilterList } from './FilterList';

test('what is no effect keeps nothing from being drawn', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const effects = new EffectList();
  effects.effects.push('sent by another player' as never);
  const target = { owner: { effects }, view: { once() {} } };
  expect(() => new FilterList({} as never, target as never).update()).not.toThrow();
});
