/*
 * Checks that the functions named by the vocabulary exist in the game runtime. Names are collected
 * from each extension and from its objects and behaviors, then looked up by path or on class
 * prototypes. What is not found goes into one list, so a failure shows all missing names at once.
 */
import * as vnrt from '@runtime/engine';
import { behaviorClasses, capabilities, objectClasses } from '@runtime/engine';
import { expect, test } from 'vitest';
import type { CodeExtraInformation } from '../metadata/CodeExtraInformation';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import { JsPlatform } from './JsPlatform';

const { extensions } = JsPlatform.get();
const objectTypes = extensions.flatMap(({ objects }) => [...objects.values()]);

function entriesOf(owner: InstructionsOwner): CodeExtraInformation[] {
  const { actions, conditions, expressions, strExpressions } = owner;
  return [actions, conditions, expressions, strExpressions].flatMap(({ items }): CodeExtraInformation[] => [
    ...items.values(),
  ]);
}
/**
 * The Set drops names that several entries share, and filter(Boolean) drops the ones that are not
 * set.
 */
const namesOf = (owner: InstructionsOwner): string[] => [
  ...new Set(
    entriesOf(owner)
      .flatMap(({ functionName, getter, asyncFunctionName }) => [functionName, getter, asyncFunctionName])
      .filter(Boolean),
  ),
];

/** `vnrt.evtTools.time.wait`, `Math.round`... */
const isFunction = (path: string): boolean => {
  let value: unknown = { vnrt, Math };
  // A missing step gives undefined, and the rest of the path stays undefined, so an unknown path
  // ends in false instead of throwing.
  for (const name of path.split('.')) value = (value as Record<string, unknown> | undefined)?.[name];
  return typeof value === 'function';
};
/**
 * With no classes, every() is true, so for extensions just the dotted names are tested. The in
 * operator also finds inherited methods.
 */
const lacking = (owner: InstructionsOwner, classes: { prototype: object }[]): string[] =>
  namesOf(owner)
    .filter((name) =>
      name.includes('.') ? !isFunction(name) : !classes.every(({ prototype }) => name in prototype),
    )
    .map((name) => `${owner.name}: ${name}`);

test('the game runtime has everything that the vocabulary names', () => {
  // The methods of a capability are looked up on the object types that list it among their default
  // behaviors, and all of these must have them. Other behaviors are checked against their own
  // class.
  const missing = extensions.flatMap((extension) => [
    ...lacking(extension, []),
    ...[...extension.objects.values()].flatMap((object) =>
      lacking(object, [object.name ? objectClasses.get(object.name)! : vnrt.RuntimeObject]),
    ),
    ...[...extension.behaviors.values()].flatMap((behavior) =>
      lacking(
        behavior,
        capabilities.has(behavior.name)
          ? objectTypes
              .filter(({ defaultBehaviors }) => defaultBehaviors.includes(behavior.name))
              .map(({ name }) => objectClasses.get(name)!)
          : [behaviorClasses.get(behavior.name)!],
      ),
    ),
  ]);
  expect(missing).toEqual([]);
});
