/**
 * The library's memory as callers see it: objects get a pointer on demand, and the pointer of a destroyed object
 * records how it was destroyed. There is also a byte heap, through which snapshots pass between the page and its
 * workers.
 */
import type { BoundObject } from './BoundObject';

/** How an object was destroyed: by which call, and when on the page's clock. */
export interface Death {
  /** Empty for a class that isn't tracked. */
  readonly className: string;
  readonly contextId: number;
  readonly timeMs: number;
}

const addressStep = 8;
/** Entry i belongs to pointer (i + 1) * 8. Pointers are never reused. */
const objects: (BoundObject | undefined)[] = [];
const deaths = new Map<number, Death>();
/** A dead object keeps its own record. By pointer, only the most recent are kept: there can be millions. */
const rememberedDeaths = 10_000;

export function allocateAddress(object: BoundObject): number {
  return objects.push(object) * addressStep;
}

export function objectAt(address: number): BoundObject | undefined {
  return objects[address / addressStep - 1];
}

/** Releases the object at a pointer, and records its destruction if its class is tracked. */
export function releaseAddress(address: number, death: Death): void {
  objects[address / addressStep - 1] = undefined;
  if (death.className) deaths.set(address, death);
  const [oldest] = deaths.size > rememberedDeaths ? deaths.keys() : [];
  if (oldest !== undefined) deaths.delete(oldest);
}

export function deathAt(address: number, className: string): Death | undefined {
  const death = deaths.get(address);
  return death?.className === className ? death : undefined;
}

/** The call that the page is making into the library; 0 while the page's own code runs. */
export let callContextId = 0;
export function setCallContextId(id: number): void {
  callContextId = id;
}

/**
 * Calls a callback of the page. The calls that it makes count as calls from the page again, so they are checked like
 * any other.
 */
export function callPage<Result>(run: () => Result): Result {
  const outerId = callContextId;
  callContextId = 0;
  try {
    return run();
  } finally {
    callContextId = outerId;
  }
}

const counts = new Map<string, { alive: number; dead: number }>();

export function countsOf(className: string): { alive: number; dead: number } {
  const known = counts.get(className);
  if (known) return known;
  const count = { alive: 0, dead: 0 };
  counts.set(className, count);
  return count;
}

/** Byte buffers that the page or the library allocated, by pointer. */
class ByteMemory {
  bytes = new Uint8Array(0);
  private readonly reserved = new Map<number, number>();
  private end = addressStep;

  reserve(length: number): number {
    const address = this.end;
    this.end += Math.max(1, Math.ceil(length / addressStep)) * addressStep;
    if (this.end > this.bytes.length) {
      const grown = new Uint8Array(Math.max(this.end, this.bytes.length * 2));
      grown.set(this.bytes);
      this.bytes = grown;
    }
    this.reserved.set(address, length);
    return address;
  }

  free(address: number): void {
    this.reserved.delete(address);
    if (this.reserved.size > 0) return;
    this.end = addressStep;
    this.bytes = new Uint8Array(0);
  }
}

export const byteMemory = new ByteMemory();
