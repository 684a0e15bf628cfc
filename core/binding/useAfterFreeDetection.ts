import { BoundObject } from './BoundObject';
import { callContextId, setCallContextId } from './memory';

/** A method was called on an object that was already freed, or that never existed. */
export class UseAfterFreeError extends Error {
  override readonly name = 'UseAfterFreeError';
  constructor(
    message: string,
    readonly useAfterFreeContext: Record<string, unknown>,
  ) {
    super(message);
  }
}

type BoundClass = {
  name: string;
  prototype: BoundObject & { _memoryTrackedClassName?: string };
  trackedName?: string;
};

const isBoundClass = (value: unknown): value is BoundClass =>
  typeof value === 'function' && value.prototype instanceof BoundObject;

/** Which call destroyed an object, by the id that was current when it died. */
const contextLabels = ['<no context set>'];

const millisecondsSince = (time: number) => Math.round(performance.now() - time);

export function assertAlive(object: BoundObject, label: string, trackedClassName?: string): void {
  if (object.isAlive) return;
  if (object.ptr === 0) {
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
  const { death } = object;
  if (trackedClassName === undefined || !death) return;
  throw new UseAfterFreeError(
    `${label}: the library object (${trackedClassName}) was destroyed by the library while the page's handle still exists (its address is not 0). It was about to be used; this error is thrown instead.`,
    {
      destroyedByCallTo: contextLabels[death.contextId] ?? 'unknown',
      timeSinceDestroyedInMs: millisecondsSince(death.timeMs),
      lastSuccessfulCallToThisWrapper:
        object._lastSuccessfulCall && `${trackedClassName}.${object._lastSuccessfulCall}`,
    },
  );
}

type Method = (this: BoundObject, ...args: unknown[]) => unknown;

/**
 * Makes every method of the given classes check its object first. Only calls that come from the page are checked:
 * nested calls inside the library skip the check, and objects destroyed meanwhile are attributed to the page's call.
 */
export function patchClassesForUseAfterFreeDetection(module: Record<string, unknown>): void {
  // Callers also free objects of classes that they can't name, such as what the refactorer compared.
  labelRelease(BoundObject.prototype, 'BoundObject', 'delete');
  // The history destroys the items that an undo takes out of their list.
  labelRelease(BoundObject.prototype, 'BoundObject', 'destroy');
  for (const type of Object.values(module)) {
    if (!isBoundClass(type) || Object.hasOwn(type.prototype, '__class__')) continue;
    const { prototype } = type;
    Object.defineProperty(prototype, '__class__', { value: type });
    prototype._memoryTrackedClassName = type.trackedName;
    // There are thousands of methods, and a page that starts uses few of the classes. Objects that exist already are the
    // library's own constants, which nobody frees.
    prototype.beforeFirstObject = () => {
      prototype.beforeFirstObject = undefined;
      checkMethods(type);
    };
  }
}

function checkMethods({ prototype, name: className, trackedName }: BoundClass): void {
  for (const [name, method] of methodsOf(prototype)) {
    const label = trackedName ? `${trackedName}.${name}` : name;
    const id = contextLabels.push(`${className}.${name}`) - 1;
    const checked: Method = function () {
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
    };
    uncheckedMethods.set(checked, method);
    Object.defineProperty(prototype, name, { configurable: true, writable: true, value: checked });
  }
  labelRelease(prototype, className, 'delete');
}

/** Freeing runs library code: objects destroyed along the way are attributed to that call. */
function labelRelease(prototype: BoundObject, className: string, method: 'delete' | 'destroy'): void {
  const free = prototype[method];
  const id = contextLabels.push(`${className}.${method}`) - 1;
  prototype[method] = function () {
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

const uncheckedMembers = new Set([
  'constructor',
  '__class__',
  'beforeFirstObject',
  'delete',
  'destroy',
  'destroyChildren',
]);
/** The original methods, by their checking wrapper. */
const uncheckedMethods = new WeakMap<Method, Method>();

/** The methods of a class, including inherited ones, so that each class is tracked under its own name. */
function methodsOf(prototype: object): Map<string, Method> {
  const methods = new Map<string, Method>();
  for (let level = prototype; level !== BoundObject.prototype; level = Object.getPrototypeOf(level))
    for (const name of Object.getOwnPropertyNames(level)) {
      if (uncheckedMembers.has(name) || methods.has(name)) continue;
      const value = Object.getOwnPropertyDescriptor(level, name)!.value;
      if (typeof value === 'function') methods.set(name, uncheckedMethods.get(value) ?? value);
    }
  return methods;
}
