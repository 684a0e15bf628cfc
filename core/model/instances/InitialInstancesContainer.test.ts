/*
 * Checks the order in which a container visits its instances, and that changes to Z order, layer
 * or list show in the next walk. The helper joins the visited names into a string, so an order
 * reads like "BCA". The steps of the first test build on each other and can't be reordered.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../../initialize';

const vn = createCoreLibrary();

function walk(instances: InstanceType<typeof vn.InitialInstancesContainer>, visit?: (name: string) => void) {
  const names: string[] = [];
  const functor = new vn.InitialInstanceJSFunctor();
  functor.invoke = (address) => {
    const name = vn.wrapPointer(address, vn.InitialInstance).getObjectName();
    names.push(name);
    visit?.(name);
  };
  instances.iterateOverInstancesWithZOrdering(functor, '');
  return names.join('');
}

test('a layer is walked from bottom to top, whatever changes in between', () => {
  const instances = new vn.InitialInstancesContainer();
  const add = (name: string) => {
    const instance = instances.insertNewInitialInstance();
    instance.setObjectName(name);
    return instance;
  };
  const [a, b, c] = [add('A'), add('B'), add('C')];
  expect(walk(instances)).toBe('ABC');
  // The walk before has cached the order ABC, so this also checks that the cache is dropped.
  a.setZOrder(2);
  expect(walk(instances)).toBe('BCA');
  // When two have the same Z order, the game creates the first one below the other.
  c.setZOrder(2);
  expect(walk(instances)).toBe('BAC');
  b.setLayer('Sky');
  expect(walk(instances)).toBe('AC');
  // The stored copy keeps Z order 2 and comes last in the list, hence above A and C.
  instances.insertInitialInstance(a).setObjectName('D');
  expect(walk(instances)).toBe('ACD');
  // C is removed while A is visited. The walk still has it in its list, but skips it as it is no
  // longer alive.
  expect(walk(instances, (name) => name === 'A' && instances.removeInstance(c))).toBe('AD');

  const finder = new vn.HighestZOrderFinder();
  finder.restrictSearchToLayer('');
  instances.iterateOverInstances(finder);
  // A and D remain on the base layer, both with Z order 2; B is on another one.
  expect([finder.getInstancesCount(), finder.getLowestZOrder(), finder.getHighestZOrder()]).toEqual([
    2, 2, 2,
  ]);
});

test('a functor without its callback throws', () => {
  const instances = new vn.InitialInstancesContainer();
  expect(() => instances.iterateOverInstances(new vn.InitialInstanceJSFunctor())).toThrow(
    'a JSImplementation must implement all functions, you forgot InitialInstanceJSFunctor::invoke.',
  );
});
