/** The games that new ones can start from: those that come with the editor, and those of the online services. */

import { fillIn, list } from '@editor/services/answers';
import { assetApi, type Example, type ExampleShortHeader } from '@editor/services/asset';
import { Catalogue, useCatalogue } from '@editor/services/Catalogue';
import { loadStoreFile } from '@editor/services/loadStoreFile';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { useMemo } from 'react';
import { getBundledExample, getBundledExampleShortHeader, listBundledExamples } from './bundledTemplates';

/** Not every example has them all. */
const defaults: Omit<ExampleShortHeader, 'id' | 'slug' | 'name'> = {
  shortDescription: '',
  description: '',
  license: '',
  tags: [],
  authorIds: [],
  previewImageUrls: [],
  varnothVersion: '',
  codeSizeLevel: '',
  difficultyLevel: '',
};

const onlineExamples = new Catalogue('examples', 'asset', async () => {
  const { exampleShortHeadersUrl } = await assetApi('GET /example', { query: { environment: 'live' } });
  const examples = await loadStoreFile(
    exampleShortHeadersUrl,
    list<ExampleShortHeader>('id', 'slug', 'name', '?linkedExampleShortHeaders{}[]'),
  );
  return examples.map((example) => ({ ...example, ...fillIn(defaults, example) }));
});

/** What comes with the editor is there without a connection, too, and so it comes first. */
function addToBundled(online: readonly ExampleShortHeader[] | null): ExampleShortHeader[] {
  const bundled = listBundledExamples();
  const others = online?.filter(({ slug }) => !getBundledExampleShortHeader(slug)) ?? [];
  return [...bundled, ...others];
}

/** Those that come with the editor until the others have loaded. */
export function useExamples(): readonly ExampleShortHeader[] {
  const online = useCatalogue(onlineExamples);
  return useMemo(() => addToBundled(online), [online]);
}

export async function listExamples(): Promise<readonly ExampleShortHeader[]> {
  await onlineExamples.load();
  return addToBundled(onlineExamples.store.getState().content);
}

/** Among those that have loaded. */
export const findKnownExample = (slug: string): ExampleShortHeader | null =>
  getBundledExampleShortHeader(slug) ??
  onlineExamples.store.getState().content?.find((example) => example.slug === slug) ??
  null;

export async function findExample(slug: string): Promise<ExampleShortHeader | null> {
  const known = findKnownExample(slug);
  if (known) return known;
  await onlineExamples.load();
  return findKnownExample(slug);
}

/** Rejects when the service doesn't answer. */
export const getExample = async (shortHeader: ExampleShortHeader): Promise<Example> =>
  getBundledExampleShortHeader(shortHeader.slug)
    ? getBundledExample(shortHeader)
    : retryIfFailed({ times: 3 }, () => assetApi('GET /example-v2/:id', { path: { id: shortHeader.id } }));

const startingPointTag = 'Starting point';

/** Made to be started from, while all others are games to learn from. */
export const isStartingPoint = ({ slug, tags }: ExampleShortHeader): boolean =>
  tags.includes(startingPointTag) || (slug.startsWith('starting-') && !slug.includes('-pixel'));

/** What isn't a starting point, nor one with other pictures. */
export function listGamesToRemix(examples: readonly ExampleShortHeader[]): ExampleShortHeader[] {
  const startingPoints = examples.filter(isStartingPoint);
  const slugs = new Set(
    startingPoints.flatMap(({ slug, linkedExampleShortHeaders: linked = [] }) => [
      slug,
      ...linked.map((version) => version.slug),
    ]),
  );
  return examples.filter(({ slug }) => !slugs.has(slug));
}

/** The same game as pixel art, or without. Null when there is none. */
export const findLinkedVersion = (
  examples: readonly ExampleShortHeader[],
  { linkedExampleShortHeaders = [] }: ExampleShortHeader,
  relation: 'pixel-art-version' | 'non-pixel-art-version',
): ExampleShortHeader | null =>
  examples.find(({ slug }) =>
    linkedExampleShortHeaders.some((linked) => linked.slug === slug && linked.relation === relation),
  ) ?? null;
