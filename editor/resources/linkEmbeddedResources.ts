import type { Project, Resource } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { isURL } from '@editor/project/resourceUrls';
import { untilAborted } from '@foundation/async/untilAborted';
import { basename, dirname, join, normalize } from 'pathe';
import { fetchResourceText } from './fetchResourceFile';
import { findReferences, getPossibleAtlases, type Reference } from './findEmbeddedResources';
import { getAllResources } from './getAllResources';
import { ResourcesLoader } from './ResourcesLoader';
import { getEmbeddedResourcesMapping, updateResourceJsonMetadata } from './resourceMetadata';

/** In milliseconds. Previews and exports wait for it, and a server can leave a request without an answer. */
const longestRead = 60_000;

const linkedKinds = ['tilemap', 'tileset', 'bitmapFont', 'atlas', 'spine'];

/** By URL, which changes with the file. */
const knownReferences = new Map<string, Promise<Reference[]>>();

async function readReferences(project: Project, { kind, name, file }: Resource): Promise<Reference[]> {
  // The file of a skeleton doesn't name its atlas.
  if (kind === 'spine') return getPossibleAtlases(isURL(file) ? name : file);
  const url = ResourcesLoader.getFullUrl(project, file, { isResourceForCanvas: true });
  const known = knownReferences.get(url);
  if (known) return known;
  const references = untilAborted(fetchResourceText(url), AbortSignal.timeout(longestRead)).then(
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

/** Returns null if nothing can be added to what is known. */
function completeMapping(
  resources: readonly Resource[],
  embedder: Resource,
  references: readonly Reference[],
): Record<string, unknown> | null {
  const known = getEmbeddedResourcesMapping(embedder) ?? {};
  const isLinked = (path: string) => resources.some(({ name }) => name === known[path]);
  const isSkeleton = embedder.kind === 'spine';
  if (isSkeleton && Object.keys(known).some(isLinked)) return null;
  const links = references
    .filter(({ relPath }) => !isLinked(relPath))
    .flatMap((reference) => {
      const referred = findReferred(resources, embedder, reference);
      return referred ? [[reference.relPath, referred.name]] : [];
    });
  if (links.length === 0) return null;
  return isSkeleton ? Object.fromEntries(links.slice(0, 1)) : { ...known, ...Object.fromEntries(links) };
}

/**
 * Notes which resources the maps, fonts, atlases and skeletons of a project refer to, as choosing them with their files
 * does. They may have been added one by one, or refer to more since then. Exports, renames and the removal of unused
 * resources only know these notes.
 */
export async function linkEmbeddedResources(project: Project): Promise<void> {
  const getResources = () => getAllResources(project.getResourcesManager());
  const embedders = getResources().filter(({ kind }) => linkedKinds.includes(kind));
  const references = await Promise.all(embedders.map((embedder) => readReferences(project, embedder)));
  if (!project.isAlive) return;
  const resources = getResources();
  const completed = embedders.flatMap((embedder, index) => {
    const mapping = embedder.isAlive ? completeMapping(resources, embedder, references[index]!) : null;
    return mapping ? [{ embedder, mapping }] : [];
  });
  if (completed.length === 0) return;
  // Named, so that what couldn't be loaded without its files is loaded again.
  const resourceNames = completed.map(({ embedder }) => embedder.name);
  edit({ kind: 'resources', place: { project }, resourceNames }, () => {
    for (const { embedder, mapping } of completed)
      updateResourceJsonMetadata(embedder, { embeddedResourcesMapping: mapping });
  });
}
