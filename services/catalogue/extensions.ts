/** The extensions of the store: those of the starter templates, and of a project made for it in the editor. */
import { readFileSync } from 'node:fs';
import { UsedExtensionsFinder } from '@core/analysis/usage/UsedExtensionsFinder';
import type { EventsBasedEntity } from '@core/events/extensions/EventsBasedEntity';
import type { EventsFunction } from '@core/events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '@core/events/extensions/EventsFunctionsExtension';
import type { Project } from '@core/project/Project';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { SerializerElement } from '@core/serialization/SerializerElement';
import { declareExtensions } from '@core/testing/declareExtensions';
import { JsPlatform } from '@core/vocabulary/JsPlatform';
import type {
  BehaviorShortHeader,
  ExtensionContent,
  ExtensionHeader,
  ObjectShortHeader,
} from '@editor/services/extensionRegistry';
import { people } from '../people';
import { templatesFolder } from './packs';

/**
 * The second path is relative to the working directory, so the process has to start in the folder
 * that holds `services`. The order decides which extension wins when two share a name: see
 * `makeExtensionFiles`.
 */
const projects = [`${templatesFolder}/blank-2d/blank-2d.json`, 'services/catalogue/workshop.json'];

/** What only those know who look after the store. */
const details: Record<string, Partial<ExtensionHeader>> = {
  Blinking: {
    changelog: [{ version: '2.0.0', breaking: 'The interval is in seconds: it was in milliseconds.' }],
  },
  Sparkles: { tier: 'community' },
  Hologram: { varnothVersion: '>=99.0.0' },
};

/**
 * One extension in the shapes that the lists and files need. Its behaviors and objects are listed
 * on their own too, each with a header that repeats that of the extension.
 */
interface StoreExtension {
  header: ExtensionHeader;
  /** As in a file of its own. */
  content: object;
  behaviors: Omit<BehaviorShortHeader, 'type'>[];
  objects: Omit<ObjectShortHeader, 'type'>[];
}

/**
 * An extension may use itself and extensions that the project doesn't contain: neither is listed.
 * The version is that of the copy in the project.
 */
const listRequiredExtensions = (project: Project, extension: EventsFunctionsExtension) =>
  [...UsedExtensionsFinder.scanEventsFunctionsExtension(project, extension).getUsedExtensions().items]
    .filter((name) => name !== extension.name && project.hasEventsFunctionsExtensionNamed(name))
    .map((extensionName) => ({
      extensionName,
      extensionVersion: project.getEventsFunctionsExtension(extensionName).version,
    }));

/**
 * Calls itself for behaviors and objects, which have functions of their own. A plain function has
 * no `eventsFunctions`: the spread of `false` then adds no key.
 */
const listContents = (entities: readonly (EventsFunction | EventsBasedEntity)[]): ExtensionContent[] =>
  entities.map((entity) => ({
    name: entity.name,
    fullName: entity.fullName,
    description: entity.description,
    ...('eventsFunctions' in entity && { eventsFunctions: listContents(entity.eventsFunctions.functions) }),
  }));

function describe(project: Project, extension: EventsFunctionsExtension): StoreExtension {
  const { name, fullName, shortDescription, version, previewIconUrl } = extension;
  // The ends added to this below, ".json" and "-header.json", have to fit the keys in
  // `makeExtensionFiles`: "Tides" and "Tides-header".
  const url = `{server}/files/assets-database/extensions/${name}`;
  const requiredExtensions = listRequiredExtensions(project, extension);
  // `details` is spread last, so it overrides the defaults: Sparkles gets the tier "community" in
  // place of "reviewed". An extension without details keeps them.
  const header: ExtensionHeader = {
    name,
    fullName,
    shortDescription,
    description: extension.description || shortDescription,
    version,
    category: extension.category,
    tags: [...extension.tags.items],
    tier: 'reviewed',
    previewIconUrl: previewIconUrl || 'res/functions/extension_black.svg',
    authors: [{ id: people.cleo.id, username: people.cleo.username }],
    requiredExtensions,
    eventsFunctions: listContents(extension.eventsFunctions.functions),
    eventsBasedBehaviors: listContents(extension.behaviors.entities),
    eventsBasedObjects: listContents(extension.objects.entities),
    url: `${url}.json`,
    headerUrl: `${url}-header.json`,
    ...details[name],
  };
  // Starts from the whole header, so a behavior or object has the version, tier, authors and URLs
  // of its extension. Its own name then replaces that of the extension, which stays in
  // `extensionName`. The header must therefore be complete by now, details included.
  const describePart = (part: {
    name: string;
    fullName: string;
    description: string;
    previewIconUrl: string;
  }) => ({
    ...header,
    name: part.name,
    fullName: part.fullName,
    description: part.description,
    previewIconUrl: part.previewIconUrl || header.previewIconUrl,
    extensionName: name,
  });
  const element = new SerializerElement();
  extension.serializeToExternal(element);
  // The required extensions are put into the content as well as the header, from the same list, so
  // the two agree.
  return {
    header,
    content: { ...(element.toPlain() as object), requiredExtensions },
    behaviors: extension.behaviors.entities.map((behavior) => ({
      ...describePart(behavior),
      objectType: behavior.objectType,
      allRequiredBehaviorTypes: [],
    })),
    objects: extension.objects.entities.map((object) => ({
      ...describePart(object),
      assetStoreTag: object.assetStoreTag,
    })),
  };
}

function readProject(file: string): StoreExtension[] {
  const project = ProjectHelper.createNewVNRTProject();
  project.load(JSON.parse(readFileSync(file, 'utf8')));
  declareExtensions(project);
  // `map` finishes all descriptions before the loop below removes anything from the platform,
  // which is shared by the whole process.
  const described = project.extensions.map((extension) => describe(project, extension));
  // Tests run an editor in the same process, in which nothing of the store is installed.
  for (const { name } of project.extensions) JsPlatform.get().removeExtension(name);
  return described;
}

/**
 * `lists` serves browsing and `files` a single extension; both are built from the same
 * descriptions.
 */
interface ExtensionFiles {
  /** By their names: the lists of what there is. */
  lists: Record<'extensions' | 'behaviors' | 'objects', object>;
  /** Extensions and their descriptions. */
  files: ReadonlyMap<string, object>;
}

export function makeExtensionFiles(): ExtensionFiles {
  // Reads and describes the projects anew at each call, one after the other: the extensions of the
  // first are off the platform before the second is loaded.
  const extensions = projects.flatMap(readProject);
  // One object for all three lists, with no ids to put first, so a change to it would show in each
  // of them.
  const view = { default: { firstIds: [], secondIds: [] } };
  // Two extensions with the same name would both be in the lists, but in the map the later one
  // replaces the files of the earlier.
  return {
    lists: {
      extensions: { headers: extensions.map(({ header }) => header), views: view },
      behaviors: { headers: extensions.flatMap(({ behaviors }) => behaviors), views: view },
      objects: { headers: extensions.flatMap(({ objects }) => objects), views: view },
    },
    files: new Map(
      extensions.flatMap(({ header, content }) => [
        [header.name, content],
        [`${header.name}-header`, header],
      ]),
    ),
  };
}
