/*
 * Measures the walk over one large layer in Z order, through the same library interface as the
 * page. The cases compare a bare walk, one that also wraps each pointer, and one whose order has
 * to be rebuilt.
 */
import { bench, describe } from 'vitest';
import { createCoreLibrary } from '../../initialize';
import { placeInstances } from '../../testing/bigProject';

// As the page does it: through the library with its checks.
const vn = createCoreLibrary();
const instances = new vn.InitialInstancesContainer();
placeInstances(instances, 100_000);
// Puts everything on the base layer, so that one walk visits all instances.
for (const instance of instances.instances) instance.layer = '';
const first = instances.instances[0];

describe('walk over 100,000 instances in Z order', () => {
  let sum = 0;
  const functor = new vn.InitialInstanceJSFunctor();
  functor.invoke = (address) => {
    sum += address;
  };
  bench('with their pointers', () => {
    instances.iterateOverInstancesWithZOrdering(functor, '');
  });

  const reader = new vn.InitialInstanceJSFunctor();
  reader.invoke = (address) => {
    sum += vn.wrapPointer(address, vn.InitialInstance).getX();
  };
  bench('reading the position of each', () => {
    instances.iterateOverInstancesWithZOrdering(reader, '');
  });

  bench('after one of them has moved up', () => {
    // Setting the Z order invalidates the cached order, so each run filters and sorts again.
    first?.setZOrder(sum++ % 1000);
    instances.iterateOverInstancesWithZOrdering(functor, '');
  });
});
