import { allocateAddress, callContextId, countsOf, type Death, objectAt, releaseAddress } from './memory';

/** Shared by all objects whose end nobody asks about: a project has hundreds of thousands. */
const untrackedDeath: Death = { className: '', contextId: -1, timeMs: 0 };

export interface DestructionContext {
  readonly source: 'page';
  readonly stack: string;
  readonly time: number;
}

/**
 * The base class of everything exposed on `vn`. An object created with `new` is owned by the caller, who frees it with
 * `delete()`; an object held by a container is destroyed with it, or when the container removes it.
 */
export abstract class BoundObject {
  /** Classes whose objects are counted, and recognised after the library itself destroyed them. */
  static readonly trackedName: string | undefined = undefined;

  // Not class fields: defining these costs half of the time in which a project loads, with hundreds of
  // thousands of objects of many classes.
  /** -1 until the pointer is first requested. */
  declare private address: number;
  /** How the library destroyed the object, which the page may still hold. */
  declare death: Death | undefined;
  declare _jsDestructionContext?: DestructionContext;
  declare _lastSuccessfulCall?: string;
  /** Only until the class has an object: makes its methods check that their object wasn't freed. */
  declare beforeFirstObject: (() => void) | undefined;

  constructor() {
    this.beforeFirstObject?.();
    this.address = -1;
    this.death = undefined;
    const { trackedName } = this.constructor as typeof BoundObject;
    if (!trackedName) return;
    countsOf(trackedName).alive++;
    // Added at the first call instead, it would change the object's shape and deoptimize the loops over long lists.
    this._lastSuccessfulCall = undefined;
  }

  /** The object's pointer, its identity while alive: 0 once the page has freed it, and for the null object. */
  get ptr(): number {
    if (this.address === -1) {
      this.address = allocateAddress(this);
      if (this.death) releaseAddress(this.address, this.death);
    }
    return this.address;
  }

  /** Whether the object may still be called. Doesn't allocate a pointer. */
  get isAlive(): boolean {
    return this.address !== 0 && !this.death;
  }

  /** Frees an object that the caller made. */
  delete(): void {
    if (this.address === 0) return;
    this._jsDestructionContext = {
      source: 'page',
      stack: new Error('Object destroyed here').stack ?? '',
      time: performance.now(),
    };
    this.destroy();
    this.address = 0;
  }

  /** Destroys the object from within the library: its container removed it, or was destroyed. */
  destroy(): void {
    if (this.death || this.address === 0) return;
    const { trackedName } = this.constructor as typeof BoundObject;
    if (trackedName) {
      const count = countsOf(trackedName);
      count.alive--;
      count.dead++;
      this.death = { className: trackedName, contextId: callContextId || -1, timeMs: performance.now() };
    } else this.death = untrackedDeath;
    if (this.address > 0) releaseAddress(this.address, this.death);
    this.destroyChildren();
  }

  /** Classes that hold others destroy them here. */
  protected destroyChildren(): void {}
}

/** biome-ignore lint/suspicious/noExplicitAny: any constructor will do, also an abstract one */
export type Class<Instance> = abstract new (...args: any[]) => Instance;

const nullObjects = new Map<Class<BoundObject>, BoundObject>();

/**
 * The null object, returned where callers expect an object and test its pointer, which is 0.
 * Every call on it fails the liveness check.
 */
export function nullObject<Instance extends BoundObject>(type: Class<Instance>): Instance {
  let object = nullObjects.get(type);
  if (!object) {
    type.prototype.beforeFirstObject?.();
    object = Object.create(type.prototype, { address: { value: 0 } }) as BoundObject;
    nullObjects.set(type, object);
  }
  return object as Instance;
}

export function wrapPointer<Instance extends BoundObject>(address: number, type: Class<Instance>): Instance {
  return (objectAt(address) as Instance | undefined) ?? nullObject(type);
}
export const getPointer = (object: BoundObject): number => object.ptr;
export const compare = (a: BoundObject, b: BoundObject): boolean => a === b;
export const destroy = (object: BoundObject): void => object.delete();

/**
 * The same object, seen as another class. Objects know their own class here, so a cast only tells the type
 * checker what the caller found out from the object's type name.
 */
export function castObject<Instance extends BoundObject>(
  object: BoundObject,
  _type: Class<Instance>,
): Instance {
  return object as Instance;
}
