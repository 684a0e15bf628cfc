/**
 * The library's memory as its callers see it: every object that is asked for its address gets one, and
 * an address whose object is gone remembers how it died. There is also a plain byte memory, through which
 * snapshots travel between the page and its workers.
 */
import type { BoundObject } from './BoundObject';

/** How an object ended: which call destroyed it, and when on the page's clock. */
export interface Death {
  /** Empty for a class that isn't tracked. */
  readonly className: string;
  readonly contextId: number;
  readonly timeMs: number;
}

const addressStep = 8;
/** Entry i belongs to address (i + 1) * 8. Addresses are never given out twice. */
const objects: (BoundObject | undefined)[] = [];
const deaths = new Map<number, Death>();
/** Who holds a dead object asks that itself. By address, only the last ones are known: there can be millions. */
const rememberedDeaths = 10_000;

export function allocateAddress(object: BoundObject): number {
  return objects.push(object) * addressStep;
}

export function objectAt(address: number): BoundObject | undefined {
  return objects[address / addressStep - 1];
}

/** Lets go of the object at an address, which remembers the death of one of a tracked class. */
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
 * Calls a function that the page gave to the library. What it calls in turn counts as calls of the page
 * again, so they are checked like any other.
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

/** Byte buffers that the page or the library reserved, by address. */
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
