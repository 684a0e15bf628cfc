import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { type FunctionOwner, isLifecycleFunction } from '../tables/lifecycleFunctions';

/*
 * The identifiers of events-based items in generated code. The editor reads the names back from errors, so they keep
 * their form: `vnrt.evtsExt__Extension__Function`.
 */

/** Mangles a name. Distinct names stay distinct: what follows an underscore says what it stands for. */
export const codeName = (name: string): string =>
  name.replace(/_|\P{ID_Continue}/gu, (character) =>
    character === '_' ? '_95' : `_u${character.codePointAt(0)?.toString(16).padStart(6, '0')}`,
  );

export const extensionPrefix = ({ name }: EventsFunctionsExtension): string =>
  `vnrt.evtsExt__${codeName(name)}`;

/** A free function, a behavior and an object of the same name share it, and must not replace each other. */
export const codeNamespace = (prefix: string, { name }: EventsFunction | EventsBasedEntity): string =>
  `${prefix}__${codeName(name)}`;

/**
 * The method of the runtime behavior or object. The prefix keeps user functions from overriding the runtime's own
 * methods; lifecycle functions are meant to.
 */
export const methodName = (owner: FunctionOwner, name: string): string =>
  isLifecycleFunction(owner, name) ? name : `$${codeName(name)}`;
