import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';

const vn = createCoreLibrary();

const contextOf = (call: () => unknown): Record<string, unknown> => {
  try {
    call();
  } catch (error) {
    if (error instanceof vn.UseAfterFreeError) return error.useAfterFreeContext;
    throw error;
  }
  throw new Error('The call went through.');
};

test('using an object that the page freed reports where it was freed', () => {
  const element = new vn.SerializerElement();
  element.setStringValue('some text');
  element.delete();
  const context = contextOf(() => element.getValue());
  expect(context['destroyedBy']).toContain('useAfterFreeDetection.test.ts');
  expect(context['timeSinceDestroyedInMs']).toBeGreaterThanOrEqual(0);
});

test('using an object that the library destroyed reports the last successful call', () => {
  const effects = new vn.EffectsContainer();
  effects.insertNewEffect('Blur', 0);
  effects.destroy(); // as the layer or object that holds it does
  expect(contextOf(() => effects.getEffectsCount())).toMatchObject({
    destroyedByCallTo: 'BoundObject.destroy',
    lastSuccessfulCallToThisWrapper: 'EffectsContainer.insertNewEffect',
  });
  expect(vn.MemoryTrackedRegistry.isDead(effects.ptr, 'EffectsContainer')).toBe(true);
});

test('a null pointer says that it may never have been alive', () => {
  const nothing = vn.wrapPointer(0, vn.EffectsContainer);
  expect(vn.getPointer(nothing)).toBe(0);
  expect(contextOf(() => nothing.getEffectsCount())).toEqual({
    possiblyNeverAlive: true,
    trackedClassName: 'EffectsContainer',
  });
});

test('a call that throws leaves later objects checked', () => {
  const effects = new vn.EffectsContainer();
  expect(() => effects.getEffect('Missing')).toThrow('There is no effect named "Missing".');
  effects.delete();
  expect(() => effects.getEffectsCount()).toThrow(vn.UseAfterFreeError);
});
