/*
 * Checks that the functions named by the extensions of `JsPlatform` can be found in the runtime. A
 * name with a dot is followed as a path from `vnrt` or `Math`; one without is looked for on the
 * prototype of an object or behavior class. What isn't found is gathered in one list, so that a
 * failure shows all of it at once.
 */
import type { CodeExtraInformation } from '@core/metadata/CodeExtraInformation';
import type { InstructionsOwner } from '@core/metadata/InstructionsOwner';
import { JsPlatform } from '@core/metadata/JsPlatform';
import { expect, test } from 'vitest';
import * as vnrt from './engine';
import { behaviorClasses, capabilities, objectClasses } from './registry';

/** The functions that play what an extension, an object or a behavior declares. */
function functionsOf(owner: InstructionsOwner): string[] {
  const { actions, conditions, expressions, strExpressions } = owner;
  const declared: CodeExtraInformation[] = [actions, conditions, expressions, strExpressions].flatMap(
    ({ items }) => [...(items as Map<string, CodeExtraInformation>).values()],
  );
  const names = declared.flatMap(({ functionName, getter, asyncFunctionName }) => [
    functionName,
    getter,
    asyncFunctionName,
  ]);
  // An empty name means that nothing was declared, and several declarations can share one
  // function.
  return [...new Set(names)].filter((name) => name !== '');
}

const isFunctionAt = (path: string): boolean => {
  const root: Record<string, unknown> = { vnrt, Math };
  // A path with a missing part ends as undefined instead of throwing, so it is reported like the
  // rest.
  const found = path
    .split('.')
    .reduce<unknown>((owner, name) => (owner as Record<string, unknown>)?.[name], root);
  return typeof found === 'function';
};
/**
 * Methods of parent classes count too, because `in` follows the prototype chain. Without a class,
 * each name without a dot is missing.
 */
const missingIn = (prototype: object | undefined, names: string[], type: string): string[] =>
  names
    .filter((name) => !name.includes('.') && !(prototype && name in prototype))
    .map((name) => `${type}: ${name}`);

test('the runtime has every function that the built-in vocabulary names', () => {
  const extensions = JsPlatform.get().extensions;
  const missing: string[] = [];
  for (const extension of extensions) {
    // No object or class belongs to these, so a name without a dot is reported too.
    missing.push(...functionsOf(extension).filter((path) => !isFunctionAt(path)));
    for (const [type, object] of extension.objects) {
      const names = functionsOf(object);
      missing.push(...names.filter((name) => name.includes('.') && !isFunctionAt(name)));
      const objectClass = type === '' ? vnrt.RuntimeObject : objectClasses.get(type);
      missing.push(...missingIn(objectClass?.prototype, names, type || 'all objects'));
      // What objects can do by their type, they do themselves.
      for (const capability of object.defaultBehaviors) {
        const behavior = extensions
          .flatMap(({ behaviors }) => [...behaviors])
          .find(([name]) => name === capability);
        // Behaviors that aren't capabilities have a class of their own, which the loop below
        // checks.
        if (behavior && capabilities.has(capability))
          missing.push(
            ...missingIn(objectClass?.prototype, functionsOf(behavior[1]), `${type} as ${capability}`),
          );
      }
    }
    for (const [type, behavior] of extension.behaviors)
      if (!capabilities.has(type))
        missing.push(...missingIn(behaviorClasses.get(type)?.prototype, functionsOf(behavior), type));
  }
  expect(missing).toEqual([]);
});
