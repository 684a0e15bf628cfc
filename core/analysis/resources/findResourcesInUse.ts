import { JsCodeEvent } from '../../events/kinds/JsCodeEvent';
import { walkProject } from '../../events/walkEvents';
import type { Project } from '../../project/Project';
import { familyOf } from '../../tables/valueTypes';
import { ResourcesInUseHelper } from './ResourcesInUseHelper';
import { renameResourcesInGame, renameResourcesInProject } from './renameResources';

/**
 * The names of the resources that a game may need, besides those in its texts. Code written by hand can name any but the
 * icons.
 */
export function findResourcesInUse(project: Project): ReadonlySet<string> {
  const references = findReferences(project, renameResourcesInGame);
  if (findCode(project).length === 0) return references;
  const icons = new Set(project.platformSpecificAssets.resourceNames.values());
  return new Set([...findAllNames(project)].filter((name) => references.has(name) || !icons.has(name)));
}

/**
 * The resources to keep when tidying up. Code puts their names together from the words in the project's texts ("hero" +
 * state + ".png"), so a resource is only useless when one of its words is nowhere.
 */
export function findResourcesToKeep(project: Project): ReadonlySet<string> {
  const references = findReferences(project, renameResourcesInProject, findNamesInTexts(project));
  const code = findCode(project);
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
  renameIn: typeof renameResourcesInProject,
  namesInTexts: Iterable<string> = [],
): ReadonlySet<string> {
  const used = new ResourcesInUseHelper(project.resources);
  renameIn(project, (kind, name) => used.rename(kind, name));
  for (const name of namesInTexts) used.rename('', name);
  return used.getAllResources().items;
}

/** Code names resources in texts, and so do some actions, such as those that change the image of an effect. */
export function findNamesInTexts(project: Project): ReadonlySet<string> {
  const names = new Set<string>();
  const addNames = (text: string) => {
    // Each quote is tried, since the one in "it's" opens no text.
    for (const [, , name = ''] of text.matchAll(/(["'`])(?=((?:(?!\1)[^\\\n])+)\1)/g))
      if (project.resources.hasResource(name)) names.add(name);
  };
  findCode(project).forEach(addNames);
  walkProject(project, {
    parameter: (text, { type }) => {
      if (familyOf(type) === 'string') addNames(text);
      return text;
    },
  });
  return names;
}

/** What is disabled doesn't run. */
function findCode(project: Project): string[] {
  const code: string[] = [];
  walkProject(project, {
    event: (event) => {
      if (event instanceof JsCodeEvent && !event.disabled) code.push(event.inlineCode);
    },
  });
  return code;
}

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
