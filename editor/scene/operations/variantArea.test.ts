/*
 * Checks setBound by feeding one bound the values a field passes through during typing. The steps
 * share one variant, so each starts from the bounds the previous one left.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import { setBound } from './variantArea';

globalThis.vn ??= createCoreLibrary();

test('a bound that is typed digit by digit leaves the opposite one where it was', () => {
  const variant = new vn.EventsBasedObject().getDefaultVariant();
  const type = (side: 'Min' | 'Max', ...values: number[]) => {
    for (const value of values) setBound(variant, 'X', side, value);
    return [variant.getAreaMinX(), variant.getAreaMaxX()];
  };
  variant.setAreaMinX(100);
  variant.setAreaMaxX(200);
  // 3 drags Min from 100 down to 3, 30 puts it at 30, and 300 lets it return to 100.
  expect(type('Max', 3, 30, 300)).toEqual([100, 300]);
  expect(type('Min', 2, 25, 250, 2500)).toEqual([2500, 2500]);
  expect(type('Min', 250)).toEqual([250, 300]);
  expect(type('Max', 2, 20)).toEqual([20, 20]);
  // What the user sets is no longer where it was.
  expect(type('Min', 5, 20)).toEqual([20, 20]);
  expect(type('Max', 400)).toEqual([20, 400]);
});
