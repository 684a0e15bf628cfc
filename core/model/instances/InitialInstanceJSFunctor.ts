import { BoundObject } from '../../binding/BoundObject';
import { callPage } from '../../binding/memory';
import type { InitialInstance } from './InitialInstance';

/** A visitor of all instances of a container. */
export interface InstanceVisitor {
  visitAll(instances: readonly InitialInstance[]): void;
}

/** Calls the callback that the page assigns as `invoke` with the pointer of each instance. */
export class InitialInstanceJSFunctor extends BoundObject implements InstanceVisitor {
  declare invoke?: (address: number) => void;

  visitAll(instances: readonly InitialInstance[]): void {
    const { invoke } = this;
    if (!invoke)
      throw 'a JSImplementation must implement all functions, you forgot InitialInstanceJSFunctor::invoke.';
    callPage(() => {
      // The page may remove instances during the iteration.
      for (const instance of instances) if (instance.isAlive) invoke.call(this, instance.ptr);
    });
  }
}
