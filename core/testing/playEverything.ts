import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { PlatformExtension } from '../metadata/PlatformExtension';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { familyOf } from '../tables/valueTypes';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { playProject } from './playProject';
import { action, always, when } from './writeEvents';

const codeName = (type: string) => type.replace(/\W+/g, '_') || 'Sprite';
const variable = { type: 'array', children: [{ type: 'number', value: 1 }] };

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
      // One ends the game; the other needs a user gesture.
      .filter(([type]) => !['Quit', 'SetFullScreen'].includes(type))
      .map(([type, { parameters }]) => always(...create, instruction(type, parameters.parameters))),
    ...[...owner.conditions.items].map(([type, { parameters }]) =>
      when([], create, when([instruction(type, parameters.parameters)], [])),
    ),
    ...[owner.expressions, owner.strExpressions].flatMap(({ items }) =>
      // A name with a space can't be typed.
      [...items]
        .filter(([name]) => !name.includes(' '))
        .map(([name, { returnType, parameters }]) => {
          const isNumber = returnType === 'number';
          const [set, result] = isNumber ? ['SetNumberVariable', 'Number'] : ['SetStringVariable', 'Text'];
          return always(...create, action(set, result, '=', expression(name, parameters.parameters)));
        }),
    ),
  ];
}

/** All types of objects and behaviors that the platform knows. */
function findTypes() {
  const { extensions } = JsPlatform.get();
  const objectTypes = new Map(extensions.flatMap(({ objects }) => [...objects]));
  const isAddedByPeople = (type: string) =>
    [...objectTypes.values()].every(({ defaultBehaviors }) => !defaultBehaviors.includes(type));
  return { objectTypes, isAddedByPeople };
}

/** The scenes that use everything, by name: events for what can be said, and a layer for each effect. */
function writeScenes(extensions: readonly PlatformExtension[]): Map<string, JsonRecord> {
  const { objectTypes, isAddedByPeople } = findTypes();
  const scenes = new Map<string, JsonRecord>();
  for (const extension of extensions) {
    for (const [type, metadata] of extension.objects)
      scenes.set(`Object ${type}`, { events: useAll(metadata, [codeName(type)]) });
    for (const [type, metadata] of extension.behaviors) {
      const [object] = [...objectTypes].find(([, { defaultBehaviors }]) =>
        defaultBehaviors.includes(type),
      ) ?? ['Sprite'];
      const name = isAddedByPeople(type) ? codeName(type) : metadata.defaultName;
      scenes.set(`Behavior ${type}`, { events: useAll(metadata, [codeName(object), name]) });
    }
    const [shown = 'Sprite'] = extension.objects.keys();
    const effects = [...extension.effects.keys()];
    if (effects.length > 0)
      scenes.set(`Effects of ${extension.name}`, {
        layers: effects.map((effectType) => ({
          name: effectType,
          effects: [{ name: 'Effect', effectType }],
        })),
        instances: effects.map((layer) => ({ name: codeName(shown), layer })),
      });
    // Last: these may end after their scene and replace the next one, as loading a save does.
    scenes.set(extension.name, { events: useAll(extension, []) });
  }
  return scenes;
}

/** Plays all that some extensions declare, each thing once. Returns the errors. */
export async function playEverything(extensions: readonly PlatformExtension[]): Promise<unknown[]> {
  const { objectTypes, isAddedByPeople } = findTypes();
  const ownBehaviors = extensions.flatMap(({ behaviors }) => [...behaviors.keys()]).filter(isAddedByPeople);
  /** One of each type. The sprite also has these extensions' behaviors: others would bring their libraries along. */
  const objects = [...objectTypes.keys()].filter(Boolean).map((type) => ({
    name: codeName(type),
    type,
    variables: [{ name: 'ofObject', ...variable }],
    behaviors: (type === 'Sprite' ? ownBehaviors : []).map((behavior) => ({
      name: codeName(behavior),
      type: behavior,
    })),
  }));
  const scenes = writeScenes(extensions);
  const project = ProjectHelper.createNewVNRTProject();
  project.load({
    objects,
    variables: [{ name: 'ofGame', ...variable }],
    layouts: [...new Map([['Other', {}], ...scenes])].map(([name, scene]) => ({
      name,
      layers: [{ name: '' }],
      variables: [
        { name: 'ofScene', ...variable },
        { name: 'Number', type: 'number', value: 0 },
        { name: 'Text', type: 'string', value: '' },
      ],
      ...scene,
    })),
    externalLayouts: [{ name: 'Part', associatedLayout: 'Other' }],
  });
  const game = await playProject(project);
  const problems: unknown[] = project.diagnosticReport.reports.flatMap(({ diagnostics }) => diagnostics);
  let playing = '';
  game.page.on('console', (message) => {
    // The events name resources that don't exist, join an object to itself and load a text that is no save, and
    // software rendering complains about images being read.
    const expected = /"none"|needs two different objects|is not a save of a voxel|GL Driver Message/;
    const isExpected = message.type() === 'log' || expected.test(message.text());
    if (!isExpected) problems.push(`${playing}: ${message.text()}`);
  });
  game.page.on('pageerror', (error) => problems.push(`${playing}: ${error.stack}`));
  for (const scene of scenes.keys()) {
    playing = scene;
    await game.playScene(scene, 2, []);
  }
  await game.close();
  return problems;
}
