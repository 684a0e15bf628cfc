import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { eventTypes } from '../tables/eventTypes';
import { familyOf } from '../tables/valueTypes';
import { variableInstructions } from '../tables/variableInstructions';
import { JsPlatform } from './JsPlatform';

const platform = JsPlatform.get();
const owners = platform.extensions.flatMap((extension) => [
  extension,
  ...extension.objects.values(),
  ...extension.behaviors.values(),
]);
const instructions = owners.flatMap((owner) => [
  ...owner.actions.items.values(),
  ...owner.conditions.items.values(),
]);
const expressions = owners.flatMap((owner) => [
  ...owner.expressions.items.values(),
  ...owner.strExpressions.items.values(),
]);

const typesWithoutFamily = ['behavior', 'key', 'operator', 'relationalOperator'];
const codeOnlyTypes = [
  'currentScene',
  'currentContainer',
  'objectsContext',
  'eventsFunctionContext',
  'conditionInverted',
];

test('every instruction and expression has readable texts', () => {
  const problems: string[] = [];
  for (const entry of [...instructions, ...expressions]) {
    const complain = (problem: string) => problems.push(`${entry.name}: ${problem}`);
    if (!entry.getFullName()) complain('has no name');
    if (!/^[A-Z].*[.)]$/.test(entry.getDescription()))
      complain(`is described as "${entry.getDescription()}"`);
    if (/ an? [^ ]*(PARAM|<)| {2}|undefined/.test(entry.getDescription()))
      complain('has a broken description');
    if (!/\.(png|svg)$/.test(entry.getIconFilename())) complain('has no icon');
    if (entry.group && !platform.getInstructionOrExpressionGroupMetadata(entry.group).icon)
      complain(`is in the unknown group "${entry.group}"`);
    for (const parameter of entry.parameters.parameters) {
      const problem = problemWith(parameter);
      if (problem) complain(problem);
    }
  }
  expect(problems).toEqual([]);
});

function problemWith(parameter: ParameterMetadata): string | undefined {
  const type = parameter.getType();
  if (parameter.codeOnly) return codeOnlyTypes.includes(type) ? undefined : `can't be given "${type}"`;
  if (!familyOf(type) && !typesWithoutFamily.includes(type))
    return `has a parameter of unknown type "${type}"`;
  if (!parameter.getDescription()) return 'has a parameter without a label';
  const requiredType = parameter.getExtraInfo();
  if (!requiredType || !['object', 'objectList', 'behavior'].includes(type)) return undefined;
  const isKnown =
    type === 'behavior'
      ? !MetadataProvider.isBadBehaviorMetadata(MetadataProvider.getBehaviorMetadata(platform, requiredType))
      : !MetadataProvider.isBadObjectMetadata(MetadataProvider.getObjectMetadata(platform, requiredType));
  return isKnown ? undefined : `asks for the unknown type "${requiredType}"`;
}

/** `scripts/drawPictures.mjs` draws them. */
test('every icon file exists', () => {
  const icons = [...owners, ...instructions, ...expressions].map((entry) => entry.getIconFilename());
  expect([...new Set(icons)].filter((icon) => icon && !existsSync(`app/www/${icon}`))).toEqual([]);
});

test('sentences mention what users fill in, once, and nothing else', () => {
  const isMentioned = ({ valueType, codeOnly }: ParameterMetadata) =>
    !codeOnly && !valueType.optional && !valueType.isBehavior();
  const problems = instructions.filter((instruction) => {
    const { parameters } = instruction.parameters;
    const mentioned = [...instruction.getSentence().matchAll(/_PARAM(\d+)_/g)].map(([, index]) =>
      Number(index),
    );
    return (
      new Set(mentioned).size !== mentioned.length ||
      mentioned.some((index) => parameters[index] === undefined || parameters[index].codeOnly) ||
      parameters.some((parameter, index) => isMentioned(parameter) && !mentioned.includes(index)) ||
      !/^(_PARAM|[A-Z])/.test(instruction.getSentence())
    );
  });
  expect(problems.map((instruction) => `${instruction.name}: ${instruction.getSentence()}`)).toEqual([]);
});

test('no two actions, conditions or free expressions share a type', () => {
  const twice = (names: string[]) => names.filter((name, index) => names.indexOf(name) !== index);
  expect(twice(owners.flatMap(({ actions }) => [...actions.items.keys()]))).toEqual([]);
  expect(twice(owners.flatMap(({ conditions }) => [...conditions.items.keys()]))).toEqual([]);
  const free = platform.extensions.flatMap(({ expressions: numbers, strExpressions }) => [
    ...numbers.items.keys(),
    ...strExpressions.items.keys(),
  ]);
  expect(twice(free)).toEqual([]);
});

test('in a list, no two visible entries look the same', () => {
  const shownTwice = owners.flatMap((owner) =>
    [owner.actions, owner.conditions].flatMap(({ items }) => {
      const shown = [...items.values()].filter((entry) => !entry.hidden && !isVariant(entry));
      const looks = shown.map((entry) => `${owner.name} ${entry.group}: ${entry.getFullName()}`);
      return looks.filter((look, index) => looks.indexOf(look) !== index);
    }),
  );
  expect(shownTwice).toEqual([]);
});
const isVariant = ({ name }: InstructionMetadata) =>
  variableInstructions.some((row) => (row as readonly string[]).indexOf(name) > 0);

test.each([
  ['DepartScene', 'At the beginning of the scene'],
  ['ResetTimer', 'Start (or reset) a scene timer', "Timer's name"],
  ['PlayMusic', 'Play a music file'],
  ['KeyFromTextPressed', 'Key pressed', 'Key to check'],
  ['BuiltinCommonInstructions::Once', 'Trigger once while true'],
  ['Create', 'Create an object', 'Object'],
  ['CompareTimer', 'Value of a scene timer', "Timer's name", 'Sign', 'Time (seconds)'],
  ['Collision', 'Collision', 'Object 1', 'Object 2'],
  ['Delete', 'Delete the object', 'Object'],
  ['SetNumberVariable', 'Change variable value', 'Variable', 'Sign', 'Value'],
  ['TextContainerCapability::TextContainerBehavior::SetValue', 'Change the text'],
])('beginners are guided to %s by what they see', (type, name, ...labels) => {
  const instruction = instructions.find((candidate) => candidate.name === type);
  expect(instruction?.hidden).toBe(false);
  expect(instruction?.getFullName()).toBe(name);
  const shown = instruction?.parameters.parameters.filter(({ codeOnly }) => !codeOnly) ?? [];
  expect(shown.slice(0, labels.length).map((parameter) => parameter.getDescription())).toEqual(labels);
});

test('referenced types exist', () => {
  for (const extension of platform.extensions)
    for (const object of extension.objects.values())
      for (const behavior of object.defaultBehaviors)
        expect(
          MetadataProvider.isBadBehaviorMetadata(MetadataProvider.getBehaviorMetadata(platform, behavior)),
          `${behavior} of ${object.name}`,
        ).toBe(false);
  for (const type of variableInstructions.flat())
    expect(
      instructions.some(({ name }) => name === type),
      type,
    ).toBe(true);
  const events = platform.extensions.flatMap((extension) => [...extension.events.items.keys()]);
  expect(events.toSorted()).toEqual(Object.values(eventTypes).toSorted());
});

test('new behaviors have the declared values, and accept new ones', () => {
  const problems: string[] = [];
  for (const extension of platform.extensions)
    for (const behavior of extension.behaviors.values()) {
      const properties = [...behavior.getProperties().items.values()];
      for (const { name, choices, value, label } of properties)
        if (!label || (choices.size() > 0 && !choices.items.some((choice) => choice.value === value)))
          problems.push(`${behavior.name}.${name}`);
    }
  expect(problems).toEqual([]);
});
