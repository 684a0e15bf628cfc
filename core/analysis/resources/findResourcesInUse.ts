import type { InitialInstancesContainer } from '../../model/instances/InitialInstancesContainer';
import type { Project } from '../../project/Project';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import { ExportCache } from '../ExportCache';
import { readAllSheets } from '../events/readSheet';
import { instancesContainersOf, objectsOf } from '../objectsOf';
import { ResourcesInUseHelper } from './ResourcesInUseHelper';
import {
  isGivenToFunction,
  renameInInstances,
  renameResourcesInDefinitions,
  renameResourcesInObject,
} from './renameResources';

/**
 * The names of the resources that a game may need, besides those in its texts. Code written by hand can name any but the
 * icons.
 */
export function findResourcesInUse(project: Project, cache = new ExportCache()): ReadonlySet<string> {
  const references = findReferences(project, cache);
  if (findCode(project, cache).length === 0) return references;
  const icons = new Set(project.platformSpecificAssets.resourceNames.values());
  return new Set([...findAllNames(project)].filter((name) => references.has(name) || !icons.has(name)));
}

/**
 * The resources to keep when tidying up. Code puts their names together from the words in the project's texts ("hero" +
 * state + ".png"), so a resource is only useless when one of its words is nowhere.
 */
export function findResourcesToKeep(project: Project): ReadonlySet<string> {
  const cache = new ExportCache();
  const icons = [...project.platformSpecificAssets.resourceNames.values()].filter((name) => name !== '');
  const references = findReferences(project, cache, [...icons, ...findNamesInTexts(project, cache)]);
  const code = findCode(project, cache);
  if (code.length === 0) return references;
  const holdsTexts = ({ kind, name }: { kind: string; name: string }) =>
    (kind === 'json' || kind === 'javascript') && references.has(name);
  if (code.some((text) => readsNames.test(text)) || project.resources.resources.some(holdsTexts))
    return findAllNames(project);
  const { resources: _, ...texts } = project.save();
  // Line breaks and tabs are written as letters, which belong to no word.
  const words = findWords(JSON.stringify(texts).replace(/\\./g, ' '));
  const canBeNamed = (name: string) =>
    (name.match(/\p{L}+/gu) ?? []).every((run) => isMadeOf(run.toLowerCase(), words));
  return new Set([...references, ...[...findAllNames(project)].filter(canBeNamed)]);
}

/** Code that lists the resources, or gets texts from outside of the project. */
const readsNames = /resource|fetch|XMLHttpRequest|WebSocket|json/i;

const findAllNames = ({ resources }: Project): ReadonlySet<string> =>
  new Set(resources.resources.map(({ name }) => name));

function findReferences(
  project: Project,
  cache: ExportCache,
  otherNames: Iterable<string> = [],
): ReadonlySet<string> {
  const used = new ResourcesInUseHelper(project.resources);
  const add = (kind: string, name: string) => (name === '' ? '' : used.rename(kind, name));
  for (const object of objectsOf(project)) renameResourcesInObject(object, add, project.resources);
  for (const instances of instancesContainersOf(project))
    for (const name of findInInstances(instances, cache)) add('', name);
  renameResourcesInDefinitions(project, add);
  for (const { content, scope } of readAllSheets(project, cache))
    for (const name of content.resources) if (!isGivenToFunction(name, scope)) add('', name);
  for (const name of otherNames) add('', name);
  return used.getAllResources().items;
}

/** What their behaviors name in place of what the object has. */
export function findInInstances(
  instances: InitialInstancesContainer,
  cache: ExportCache,
): ReadonlySet<string> {
  const sources = [cache.versionOf(instances), JsPlatform.get().index];
  return cache.reuse(instances, 'resources', sources, () => {
    const names = new Set<string>();
    renameInInstances(instances.instances, (_kind, name) => {
      names.add(name);
      return name;
    });
    return names;
  });
}

/** Code names resources in texts, and so do some actions, such as those that change the image of an effect. */
export function findNamesInTexts(project: Project, cache = new ExportCache()): ReadonlySet<string> {
  const names = new Set<string>();
  for (const { content } of readAllSheets(project, cache))
    for (const text of content.quotedTexts) if (project.resources.hasResource(text)) names.add(text);
  return names;
}

const findCode = (project: Project, cache: ExportCache): string[] =>
  readAllSheets(project, cache).flatMap(({ content }) => content.code);

/** In lower case: runs of letters, and the parts of those that are written in camel case. */
function findWords(text: string): ReadonlySet<string> {
  const words = new Set<string>();
  for (const pattern of [/\p{L}+/gu, /\p{Lu}?\p{Ll}+/gu])
    for (const [word] of text.matchAll(pattern)) words.add(word.toLowerCase());
  return words;
}

/** Whether the text is one of the words, or several in a row. */
function isMadeOf(text: string, words: ReadonlySet<string>): boolean {
  /** The positions up to which it is. */
  const ends = [0];
  for (let end = 1; end <= text.length; end++)
    if (ends.some((start) => words.has(text.slice(start, end)))) ends.push(end);
  return ends.at(-1) === text.length;
}
