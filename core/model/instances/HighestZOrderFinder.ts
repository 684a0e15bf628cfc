/*
 * Collects the number of visited instances and their Z order range, optionally for one layer.
 * Results add up over several visits until they are reset, which leaves the layer restriction in
 * place. An empty layer name restricts the search to the base layer; only an unset one means every
 * layer.
 */
import { BoundObject } from '../../binding/BoundObject';
import type { InitialInstance } from './InitialInstance';
import type { InstanceVisitor } from './InitialInstanceJSFunctor';

/** Finds the lowest and highest Z order of instances, on all layers or on one. Without instances: 0. */
export class HighestZOrderFinder extends BoundObject implements InstanceVisitor {
  private layer?: string;
  private count = 0;
  private highest = 0;
  private lowest = 0;

  restrictSearchToLayer(name: string): void {
    this.layer = name;
  }
  reset(): void {
    this.count = 0;
    this.highest = 0;
    this.lowest = 0;
  }
  getInstancesCount(): number {
    return this.count;
  }
  getHighestZOrder(): number {
    return this.highest;
  }
  getLowestZOrder(): number {
    return this.lowest;
  }

  visitAll(instances: readonly InitialInstance[]): void {
    for (const { layer, zOrder } of instances) {
      if (this.layer !== undefined && this.layer !== layer) continue;
      // The first match replaces the initial 0: with Z orders 5 and 8 the lowest is 5, not 0.
      this.highest = this.count === 0 ? zOrder : Math.max(this.highest, zOrder);
      this.lowest = this.count === 0 ? zOrder : Math.min(this.lowest, zOrder);
      this.count++;
    }
  }
}
