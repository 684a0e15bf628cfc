import { afterAll, expect, test } from 'vitest';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import { JsPlatform } from '../metadata/JsPlatform';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { ProjectHelper } from '../model/project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { familyOf } from '../tables/valueTypes';
import { closeBrowser, playProject } from '../testing/playProject';
import { action, always, when } from '../testing/writeEvents';

afterAll(closeBrowser);

const { extensions } = JsPlatform.get();
const objectTypes = new Map(extensions.flatMap(({ objects }) => [...objects]));
const behaviorTypes = new Map(extensions.flatMap(({ behaviors }) => [...behaviors]));

const codeName = (type: string) => type.replace(/\W+/g, '_') || 'Sprite';
const isAddedByPeople = (type: string) =>
  [...objectTypes.values()].every(({ defaultBehaviors }) => !defaultBehaviors.includes(type));
const variable = { type: 'array', children: [{ type: 'number', value: 1 }] };

/** An object of each type. The sprite also has every behavior that people add. */
const objects = [...objectTypes.keys()].filter(Boolean).map((type) => ({
  name: codeName(type),
  type,
  variables: [{ name: 'ofObject', ...variable }],
  behaviors: [...behaviorTypes.keys()]
    .filter((behavior) => type === 'Sprite' && isAddedByPeople(behavior))
    .map((behavior) => ({ name: codeName(behavior), type: behavior })),
}));

const values: Record<string, string> = {
  operator: '+',
  relationalOperator: '=',
  yesorno: 'yes',
  trueorfalse: 'True',
  globalvar: 'ofGame',
  objectvar: 'ofObject',
  layer: '""',
  sceneName: '"Other"',
  externalLayoutName: '"Part"',
  keyboardKey: '"Space"',
  mouseButton: '"Left"',
  color: '"10;20;30"',
};
const ofFamilies = { number: '1', string: '"a"', boolean: 'yes', variable: 'ofScene', resource: 'none' };

/** Something sensible for a parameter. */
function valueFor({ valueType }: ParameterMetadata): string {
  const { type, extraInfo, defaultValue } = valueType;
  const family = familyOf(type);
  if (family === 'object') return codeName(extraInfo);
  if (type === 'stringWithSelector') return JSON.stringify((JSON.parse(extraInfo) as string[])[0]);
  return values[type] ?? (family ? ofFamilies[family] : defaultValue);
}

/** An event for everything that a type offers. Each has an instance of its own to work with. */
function useAll(owner: InstructionsOwner, own: readonly string[]): JsonRecord[] {
  const create = own.slice(0, 1).map((object) => action('Create', object, '0', '0', ''));
  const valuesFor = (parameters: readonly ParameterMetadata[]) =>
    parameters.map((parameter, index) => own[index] ?? (parameter.codeOnly ? '' : valueFor(parameter)));
  const instruction = (type: string, parameters: readonly ParameterMetadata[]) => ({
    type: { value: type },
    parameters: valuesFor(parameters),
  });
  const expression = (name: string, parameters: readonly ParameterMetadata[]) => {
    const given = parameters.slice(own.length).filter(({ codeOnly }) => !codeOnly);
    const [object, behavior] = own;
    const place = (object ? `${object}.` : '') + (behavior ? `${behavior}::` : '');
    return `${place}${name}(${given.map(valueFor).join(', ')})`;
  };
  return [
    ...[...owner.actions.items]
      // One ends the game; the other needs somebody who clicks.
      .filter(([type]) => !['Quit', 'SetFullScreen'].includes(type))
      .map(([type, { parameters }]) => always(...create, instruction(type, parameters.parameters))),
    ...[...owner.conditions.items].map(([type, { parameters }]) =>
      when([], create, when([instruction(type, parameters.parameters)], [])),
    ),
    ...[owner.expressions, owner.strExpressions].flatMap(({ items }) =>
      [...items].map(([name, { returnType, parameters }]) => {
        const isNumber = returnType === 'number';
        const [set, result] = isNumber ? ['SetNumberVariable', 'Number'] : ['SetStringVariable', 'Text'];
        return always(...create, action(set, result, '=', expression(name, parameters.parameters)));
      }),
    ),
  ];
}

test('everything that events can say works in a game', async () => {
  const scenes = new Map<string, JsonRecord[]>();
  for (const extension of extensions) scenes.set(extension.name, useAll(extension, []));
  for (const [type, metadata] of objectTypes)
    scenes.set(`Object ${type}`, useAll(metadata, [codeName(type)]));
  for (const [type, metadata] of behaviorTypes) {
    const [object] = [...objectTypes].find(([, { defaultBehaviors }]) => defaultBehaviors.includes(type)) ?? [
      'Sprite',
    ];
    const name = isAddedByPeople(type) ? codeName(type) : metadata.defaultName;
    scenes.set(`Behavior ${type}`, useAll(metadata, [codeName(object), name]));
  }

  const project = ProjectHelper.createNewVNRTProject();
  project.load({
    objects,
    variables: [{ name: 'ofGame', ...variable }],
    layouts: ['Other', ...scenes.keys()].map((name) => ({
      name,
      events: scenes.get(name) ?? [],
      layers: [{ name: '' }],
      variables: [
        { name: 'ofScene', ...variable },
        { name: 'Number', type: 'number', value: 0 },
        { name: 'Text', type: 'string', value: '' },
      ],
    })),
    externalLayouts: [{ name: 'Part', associatedLayout: 'Other' }],
  });
  const game = await playProject(project);
  const problems = project.diagnosticReport.reports.flatMap(({ diagnostics }) => diagnostics);
  expect(problems).toEqual([]);
  for (const scene of scenes.keys()) {
    const played = game.playScene(scene, 2, []);
    await expect(played, scene).resolves.toEqual({});
  }
  const aboutResources = /"none"/;
  expect(game.messages.filter((message) => !aboutResources.test(message))).toEqual([]);
  await game.close();
});
