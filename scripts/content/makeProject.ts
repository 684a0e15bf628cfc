/*
 * Turns the description of a game into a loaded project. The content is searched for asset paths
 * to list as resources, objects and instances get identifiers hashed from the slug and from their
 * names or indices, and the result goes into a fresh project. Behaviors are completed last,
 * because they are part of what was loaded.
 */
import { createHash } from 'node:crypto';
import { ensureOwnParameters } from '@core/events/extensions/ensureOwnParameters';
import { Project } from '@core/project/Project';
import { ProjectHelper } from '@core/project/ProjectHelper';
import type { Json, JsonRecord } from '@core/serialization/json';
import type { Game } from './games/Game';

/** A deterministic UUID, so that a project only changes where its game does. */
const makeUuid = (text: string): string => {
  const digits = createHash('sha1').update(text).digest('hex');
  // Keeps 30 of the 40 hex digits and puts a fixed 4 and 8 where a version 4 UUID has its version
  // and variant.
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*$/, '$1-$2-4$3-8$4-$5');
};

const kinds: Readonly<Record<string, string>> = {
  png: 'image',
  ogg: 'audio',
  m4a: 'audio',
  woff2: 'font',
  glb: 'model3D',
};

/** The files that a project names, in the order in which it does. */
function findFiles(data: Json, found = new Set<string>()): Set<string> {
  if (typeof data === 'string') {
    // The whole string has to be a path: 'assets/a.png' counts, but a path inside a longer
    // expression doesn't and has to come in through extraFiles.
    if (/^assets\/\S+\.\w+$/.test(data)) found.add(data);
  } else if (data && typeof data === 'object')
    for (const value of Object.values(data)) findFiles(value, found);
  return found;
}

const identifyObjects = (place: string, objects: Json = []): Json =>
  (objects as JsonRecord[]).map((object) => ({
    ...object,
    persistentUuid: makeUuid(`${place} ${object['name']}`),
  }));
/**
 * Instances are told apart by their index, so inserting one changes the identifiers of those after
 * it.
 */
const identifyAll = (slug: string, layouts: Json): Json =>
  (layouts as JsonRecord[]).map((layout) => ({
    ...layout,
    objects: identifyObjects(`${slug} ${layout['name']}`, layout['objects']),
    instances: (layout['instances'] as JsonRecord[]).map((instance, index) => ({
      ...instance,
      persistentUuid: makeUuid(`${slug} ${layout['name']} ${index}`),
    })),
  }));

/** The whole project of a game, as the editor saves it. */
export function makeProject({ slug, name, project: content, extraFiles = [] }: Game): Project {
  const project = ProjectHelper.createNewVNRTProject();
  const files = [...findFiles(content), ...extraFiles];
  // Later keys win: the content's own properties override the defaults, while the lists below
  // replace those of the content.
  project.load({
    ...content,
    properties: {
      name,
      packageName: `com.example.${slug.replaceAll('-', '')}`,
      projectUuid: makeUuid(slug),
      windowWidth: 1280,
      windowHeight: 720,
      orientation: 'landscape',
      ...(content['properties'] as JsonRecord),
    },
    objects: identifyObjects(slug, content['objects']),
    layouts: identifyAll(slug, content['layouts'] ?? []),
    resources: {
      resources: [...new Set(files)].map((file) => ({
        kind: kinds[file.split('.').pop()!] ?? 'image',
        name: file,
        file,
        userAdded: true,
      })),
    },
  });
  for (const extension of project.extensions)
    for (const behavior of extension.behaviors.entities) ensureOwnParameters(extension, behavior);
  return project;
}

export { Project };
