import { BoundObject } from './BoundObject';
import { MemoryTrackedRegistry } from './MemoryTrackedRegistry';
import { callContextId, setCallContextId } from './memory';

/** A method was called on an object that was already freed, or that never was. */
export class UseAfterFreeError extends Error {
  override readonly name = 'UseAfterFreeError';
  constructor(
    message: string,
    readonly useAfterFreeContext: Record<string, unknown>,
  ) {
    super(message);
  }
}

type BoundClass = { prototype: BoundObject & { _memoryTrackedClassName?: string }; trackedName?: string };

export const isBoundClass = (value: unknown): value is BoundClass =>
  typeof value === 'function' && value.prototype instanceof BoundObject;

/** Which call destroyed an object, by the id that was current when it died. */
const contextLabels = ['<no context set>'];

const millisecondsSince = (time: number) => Math.round(performance.now() - time);

export function assertAlive(object: BoundObject, label: string, trackedClassName?: string): void {
  if (object.isAlive) return;
  const address = object.ptr;
  if (address === 0) {
    const context = object._jsDestructionContext;
    if (!context)
      throw new UseAfterFreeError(
        `${label}: the object is a null pointer and may never have been alive (its address is 0 and it has no destruction context).`,
        { possiblyNeverAlive: true, trackedClassName },
      );
    throw new UseAfterFreeError(
      `${label}: the object was already destroyed by the page (its address is 0 and its destruction context is set).`,
      {
        timeSinceDestroyedInMs: millisecondsSince(context.time),
        destroyedBy: context.stack,
        trackedClassName,
      },
    );
  }
  if (trackedClassName === undefined || !MemoryTrackedRegistry.isDead(address, trackedClassName)) return;

  const contextId = MemoryTrackedRegistry.getDeadContextId(address, trackedClassName);
  const time = MemoryTrackedRegistry.getDeadContextTimeMs(address, trackedClassName);
  throw new UseAfterFreeError(
    `${label}: the library object (${trackedClassName}) was destroyed by the library while the page's handle still exists (its address is not 0). It was about to be used; this error is thrown instead.`,
    {
      destroyedByCallTo:
        contextId < 0 ? 'unknown' : (contextLabels[contextId] ?? `unknown (id=${contextId})`),
      timeSinceDestroyedInMs: time > 0 ? millisecondsSince(time) : undefined,
      lastSuccessfulCallToThisWrapper:
        object._lastSuccessfulCall && `${trackedClassName}.${object._lastSuccessfulCall}`,
    },
  );
}

type Method = (this: BoundObject, ...args: unknown[]) => unknown;

/**
 * Makes every method of the given classes check its object first. Only calls that come from the page are
 * checked: what the library calls while it answers one of them goes straight through, and objects that die
 * meanwhile are put down to the call of the page.
 */
export function patchClassesForUseAfterFreeDetection(module: Record<string, unknown>): void {
  for (const [className, type] of Object.entries(module)) {
    if (!isBoundClass(type) || Object.hasOwn(type.prototype, '__class__')) continue;
    const { prototype } = type;
    Object.defineProperty(prototype, '__class__', { value: type });
    const trackedName = type.trackedName;
    prototype._memoryTrackedClassName = trackedName;

    for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
      if (typeof value !== 'function' || unwrappedMembers.has(name)) continue;
      const method = value as Method;
      const label = trackedName ? `${trackedName}.${name}` : name;
      const id = contextLabels.push(`${className}.${name}`) - 1;
      Object.defineProperty(prototype, name, {
        configurable: true,
        writable: true,
        value: function (this: BoundObject) {
          if (callContextId !== 0) return method.apply(this, arguments as never);
          assertAlive(this, label, trackedName);
          setCallContextId(id);
          try {
            const result = method.apply(this, arguments as never);
            if (trackedName) this._lastSuccessfulCall = name;
            return result;
          } finally {
            setCallContextId(0);
          }
        },
      });
    }

    const free = prototype.delete;
    const id = contextLabels.push(`${className}.delete`) - 1;
    prototype.delete = function () {
      // A subclass ends up here a second time, for its base class: the first label stays.
      if (callContextId !== 0) return free.call(this);
      setCallContextId(id);
      try {
        free.call(this);
      } finally {
        setCallContextId(0);
      }
    };
  }
}

const unwrappedMembers = new Set(['constructor', '__class__', 'delete', 'destroy', 'destroyChildren']);
