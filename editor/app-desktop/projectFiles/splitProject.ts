/**
 * Projects that are saved as several files: one for each scene or similar item, and a main file that refers to them. So
 * users who work together change different files.
 */
import { slugify } from '@foundation/files/slugify';
import { generateUniqueName } from '@foundation/generateUniqueName';

export const splitFolderNames = [
  'layouts',
  'externalLayouts',
  'externalEvents',
  'eventsFunctionsExtensions',
] as const;

const referenceMagicPropertyName = '__REFERENCE_TO_SPLIT_OBJECT';
/** References are the members of the project, of its members, and of theirs. */
const maxUnsplitDepth = 3;

interface Reference {
  [referenceMagicPropertyName]: true;
  /** The path of the partial file in the project's folder, without its extension: "/layouts/menu". */
  referenceTo: string;
}

type PlainRecord = Record<string, unknown>;
/** Also for lists. */
const isObject = (value: unknown): value is PlainRecord => typeof value === 'object' && value !== null;

export interface SplitProject {
  mainObject: object;
  partialObjects: { reference: string; object: unknown }[];
}

/**
 * By reference with the file name in lower case: the reference as the project has it, which another program may have
 * spelled. Null for files of other projects or of the user, which must not be overwritten.
 */
export type KnownReferences = ReadonlyMap<string, string | null>;

/** Leaves the project as it is. */
export function splitIntoPartialObjects(
  project: object,
  knownReferences: KnownReferences = new Map(),
): SplitProject {
  const partialObjects: SplitProject['partialObjects'] = [];
  const replace = ([key, value]: [string, unknown]): [string, unknown] => {
    if (!Array.isArray(value) || !splitFolderNames.some((name) => name === key)) return [key, value];
    const taken = new Set<string>();
    const references = value.map((object: PlainRecord): Reference => {
      if (typeof object['name'] !== 'string') throw new Error('Property name is not a string');
      const name = generateUniqueName(
        slugify(object['name']),
        (candidate) => taken.has(candidate) || knownReferences.get(`/${key}/${candidate}`) === null,
      );
      taken.add(name);
      const reference = `/${key}/${name}`;
      const referenceTo = knownReferences.get(reference) ?? reference;
      partialObjects.push({ reference: referenceTo, object });
      return { [referenceMagicPropertyName]: true, referenceTo };
    });
    return [key, references];
  };
  return { mainObject: Object.fromEntries(Object.entries(project).map(replace)), partialObjects };
}

/** Replaces the references with the content they point to. */
export async function resolveSplitReferences(
  object: unknown,
  getReferencePartialObject: (reference: string) => Promise<unknown>,
  depth = 0,
): Promise<void> {
  if (depth >= maxUnsplitDepth || !isObject(object)) return;
  await Promise.all(
    Object.entries(object).map(async ([key, value]) => {
      if (isObject(value) && value[referenceMagicPropertyName] === true)
        object[key] = await getReferencePartialObject(String(value['referenceTo']));
      await resolveSplitReferences(object[key], getReferencePartialObject, depth + 1);
    }),
  );
}
