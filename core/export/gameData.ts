import type { ExportCache } from '../analysis/ExportCache';
import type { EventsBasedObjectVariant } from '../events/extensions/EventsBasedObjectVariant';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { ExternalLayout } from '../project/ExternalLayout';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { hashText } from '../serialization/hashText';
import {
  type ExtensionData,
  type ExternalLayoutData,
  type GameData,
  gameSettings,
  type InstanceData,
  type SceneData,
  type VariantData,
} from '../tables/savedFormat';
import type { UsedResources } from './usedResources';

/** The data of a game, as its runtime reads it: the saved form of the project without events and editor settings. */
export interface GameDataParts {
  /** Everything but scenes and external layouts. */
  readonly game: ReturnType<typeof makeCommonData>;
  readonly scenes: readonly DataPart[];
}

type PartKind = 'layouts' | 'externalLayouts';

/** The data of one scene or external layout, in a script of its own. */
export interface DataPart {
  readonly kind: PartKind;
  readonly name: string;
  readonly script: string;
  readonly hash: number;
}

const endOfPart = ']});\n';
const startOfPart = (kind: PartKind, name: string): string =>
  `vnrt.registerGameData(${JSON.stringify(`${kind}/${name}`)}, {"${kind}":[`;
const jsonIn = ({ kind, name, script }: DataPart): string =>
  script.slice(startOfPart(kind, name).length, -endOfPart.length);

/** Those of all scenes, then those of external layouts. */
export function* makeScenesData(
  project: Project,
  resources: UsedResources,
  cache: ExportCache,
): Generator<DataPart> {
  for (const layout of project.layouts)
    yield makePart('layouts', layout, makeSceneData(project, layout, resources), cache);
  for (const layout of project.externalLayouts) {
    const { name, associatedLayout } = layout;
    yield makePart('externalLayouts', layout, { name, associatedLayout }, cache);
  }
}

/** Adds the instances, which are most of a game's data. */
const makePart = (
  kind: PartKind,
  owner: Layout | ExternalLayout,
  data: SceneData | ExternalLayoutData,
  cache: ExportCache,
): DataPart => {
  const { instances } = owner;
  const text = JSON.stringify(data).slice(0, -1);
  const sources = [text, cache.versionOf(instances)];
  return cache.reuse(owner, 'data', sources, () => {
    const { name } = data;
    const json = `${text},"instances":${JSON.stringify(instances.save() satisfies InstanceData[])}}`;
    const script = startOfPart(kind, name) + json + endOfPart;
    return { kind, name, script, hash: hashText(script) };
  });
};

/** All of it in one text. */
export function joinGameData({ game, scenes }: GameDataParts): string {
  const listOf = (kind: PartKind) =>
    `"${kind}":[${scenes
      .filter((part) => part.kind === kind)
      .map(jsonIn)
      .join()}]`;
  return `${JSON.stringify(game).slice(0, -1)},${listOf('layouts')},${listOf('externalLayouts')}}`;
}

/**
 * @param files where the game finds the files of its resources, by their names
 * @param extensionNames those that it uses
 */
export const makeCommonData = (
  project: Project,
  resources: UsedResources,
  files: ReadonlyMap<string, string>,
  extensionNames: ReadonlySet<string>,
) =>
  ({
    properties: {
      ...Object.fromEntries(gameSettings.map((name) => [name, project.settings[name]])),
      loadingScreen: project.loadingScreen.save(),
      watermark: project.watermark.save(),
      extensionProperties: extensionPropertiesOf(project, extensionNames),
    },
    firstLayout: project.firstLayout,
    resources: {
      resources: project.resources.resources
        .filter(({ name }) => files.has(name))
        .map((resource) => resource.saveForGame(files.get(resource.name)!)),
    },
    usedResources: namesOf(resources.everywhere),
    objects: objectsOf(project.objects),
    variables: project.variables.save(),
    namedEasings: project.namedEasings.save(),
    eventsFunctionsExtensions: project.extensions
      .filter(({ name }) => extensionNames.has(name))
      .map((extension) => extensionData(extension, resources)),
  }) satisfies GameData;

const makeSceneData = (project: Project, layout: Layout, resources: UsedResources) =>
  ({
    name: layout.name,
    ...layout.settings,
    objects: layout.objects.objects.map((object) => {
      const names = resources.ofObjects.get(object);
      return Object.assign(object.saveForGame(), names && { usedResources: namesOf(names) });
    }),
    // Properties of behaviors can name groups.
    objectsGroups: [layout, project].flatMap(({ objects }) => objects.groups.save()),
    variables: layout.variables.save(),
    layers: layout.layers.save(),
    behaviorsSharedData: layout.behaviorsSharedData.map((data) => data.saveEntry()),
    usedResources: namesOf(resources.inScenes.get(layout) ?? []),
  }) satisfies SceneData;

const namesOf = (names: Iterable<string>) => Array.from(names, (name) => ({ name }));
const objectsOf = ({ objects }: ObjectsContainer) => objects.map((object) => object.saveForGame());
const propertiesOf = ({ properties }: PropertiesContainer) =>
  properties.map(({ name, type, value, choices }) => ({
    name,
    type,
    value,
    // The choices of `_PropertyMapping` tell which children of a custom object take the values of others.
    choices: choices.items.map((choice) => ({ value: choice.value })),
  }));

/** Includes the extensions' defaults where the project has no value. */
function extensionPropertiesOf(project: Project, extensionNames: ReadonlySet<string>) {
  const values: Record<string, Record<string, string>> = {};
  for (const { name, properties } of project.getCurrentPlatform().extensions) {
    if (properties.items.size === 0 || !extensionNames.has(name)) continue;
    const { items } = project.extensionProperties.getAllExtensionProperties(name, project);
    values[name] = Object.fromEntries([...items].map(([key, { value }]) => [key, value]));
  }
  return values;
}

const extensionData = (extension: EventsFunctionsExtension, resources: UsedResources) =>
  ({
    name: extension.name,
    globalVariables: extension.globalVariables.save(),
    sceneVariables: extension.sceneVariables.save(),
    namedEasings: extension.namedEasings.save(),
    eventsBasedBehaviors: extension.behaviors.entities.map(({ name, properties, sharedProperties }) => ({
      name,
      propertyDescriptors: propertiesOf(properties),
      sharedPropertyDescriptors: propertiesOf(sharedProperties),
    })),
    eventsBasedObjects: extension.objects.entities.map((object) => ({
      name: object.name,
      is3D: object.renderedIn3D,
      isAnimatable: object.animatable,
      isInnerAreaFollowingParentSize: object.innerAreaFollowingParentSize,
      propertyDescriptors: propertiesOf(object.properties),
      defaultVariant: variantData(object.defaultVariant, resources),
      variants: object.variants.variants.map((variant) => variantData(variant, resources)),
    })),
  }) satisfies ExtensionData;

function variantData(variant: EventsBasedObjectVariant, { inVariants }: UsedResources) {
  const { name, area, objects, layers, instances } = variant;
  const names = inVariants.get(variant);
  return {
    name,
    area: { ...area },
    objects: objectsOf(objects),
    layers: layers.save(),
    instances: instances.save(),
    ...(names && { usedResources: namesOf(names) }),
  } satisfies VariantData;
}
