import type { Project, Resource } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { basename, dirname, join, normalize } from 'pathe';
import { fetchResourceText } from './fetchResourceFile';
import { findReferences, type Reference } from './findEmbeddedResources';
import { getAllResources } from './getAllResources';
import { ResourcesLoader } from './ResourcesLoader';
import { editResources } from './resourceEdits';
import { getEmbeddedResourcesMapping, updateResourceJsonMetadata } from './resourceMetadata';

const linkedKinds = ['tilemap', 'tileset', 'bitmapFont', 'atlas'];

/** By URL, which changes with the file. */
const knownReferences = new Map<string, Promise<Reference[]>>();

function readReferences(project: Project, { kind, file }: Resource): Promise<Reference[]> {
  const url = ResourcesLoader.getFullUrl(project, file, { isResourceForCanvas: true });
  const known = knownReferences.get(url);
  if (known) return known;
  const references = fetchResourceText(url).then(
    (text) => findReferences(kind, text, file),
    // Whatever shows the file says what is wrong with it. The next time, it may be there.
    () => {
      knownReferences.delete(url);
      return [];
    },
  );
  knownReferences.set(url, references);
  return references;
}

function findReferred(
  resources: readonly Resource[],
  { name, file }: Resource,
  { resourceKind, relPath }: Reference,
): Resource | undefined {
  const ofKind = resources.filter(({ kind }) => kind === resourceKind);
  // In a browser, files have no folders.
  const path = isURL(file) ? join(dirname(name), basename(relPath)) : join(dirname(file), relPath);
  return (
    ofKind.find((other) => normalize(isURL(file) ? other.name : other.file) === path) ??
    ofKind.find((other) => other.name === relPath)
  );
}

function findMissingLinks(
  resources: readonly Resource[],
  embedder: Resource,
  references: readonly Reference[],
): Record<string, string> {
  const known = getEmbeddedResourcesMapping(embedder) ?? {};
  const links = references
    .filter(({ relPath }) => !resources.some(({ name }) => name === known[relPath]))
    .flatMap((reference) => {
      const referred = findReferred(resources, embedder, reference);
      return referred ? [[reference.relPath, referred.name]] : [];
    });
  return Object.fromEntries(links);
}

/**
 * Notes which resources the maps, fonts and atlases of a project refer to, as choosing them with their files does. They
 * may have been added one by one, or refer to more since then. Exports, renames and the removal of unused resources only
 * know these notes.
 */
export async function linkEmbeddedResources(project: Project): Promise<void> {
  const getResources = () => getAllResources(project.getResourcesManager());
  const embedders = getResources().filter(({ kind }) => linkedKinds.includes(kind));
  const references = await Promise.all(embedders.map((embedder) => readReferences(project, embedder)));
  if (!project.isAlive) return;
  embedders.forEach((embedder, index) => {
    if (!embedder.isAlive) return;
    const links = findMissingLinks(getResources(), embedder, references[index]!);
    if (Object.keys(links).length === 0) return;
    const embeddedResourcesMapping = { ...getEmbeddedResourcesMapping(embedder), ...links };
    editResources(project, () => updateResourceJsonMetadata(embedder, { embeddedResourcesMapping }));
  });
}
