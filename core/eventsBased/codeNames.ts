import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { type FunctionOwner, isLifecycleFunction } from '../tables/lifecycleFunctions';

/*
 * The identifiers of events-based items in generated code. The editor reads the names back from errors, so they keep
 * their form: `vnrt.evtsExt__Extension__Function`.
 */

/** Mangles a name: ambiguous characters become their character codes. */
export const codeName = (name: string): string =>
  name.replace(/[^A-Za-z0-9]/g, (character) => `_${character.codePointAt(0)}`);

export const extensionPrefix = ({ name }: EventsFunctionsExtension): string =>
  `vnrt.evtsExt__${codeName(name)}`;

/** A free function and a behavior or object of the same name share it, and must not replace each other. */
export const codeNamespace = (prefix: string, { name }: EventsFunction | EventsBasedEntity): string =>
  `${prefix}__${codeName(name)}`;

/**
 * The method of the runtime behavior or object. The prefix keeps user functions from overriding the runtime's own
 * methods; lifecycle functions are meant to.
 */
export const methodName = (owner: FunctionOwner, name: string): string =>
  isLifecycleFunction(owner, name) ? name : `$${codeName(name)}`;
