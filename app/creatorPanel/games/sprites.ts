/** The images that games are made of: those of two starter templates, and emojis from the web. */
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { limitTime, readWhole } from '../../requests';
import type { AssetPreview, SpriteAsset, StoredProject } from './Games';
import { text } from './values';

export const blankTemplate = 'blank-2d';
export const platformerTemplate = 'cloud-hopper';

export const readTemplate = (root: string, slug: string): StoredProject =>
  JSON.parse(readFileSync(join(root, slug, `${slug}.json`), 'utf8'));

interface CatalogEntry {
  name: string;
  file: string;
  slug: string;
}

export const catalog = (root: string): CatalogEntry[] =>
  [blankTemplate, platformerTemplate].flatMap((slug) =>
    readTemplate(root, slug)
      .resources.resources.filter(({ file }) => file.endsWith('.png') && !file.endsWith('_n.png'))
      .map(({ file }) => ({ name: basename(file, '.png'), file: join(root, slug, file), slug })),
  );

const load = (entry: CatalogEntry): SpriteAsset => ({ ...entry, bytes: readFileSync(entry.file) });

/** Words of three letters, such as "bus", are no plurals. */
const toSingular = (word: string): string => word.replace(/(?<=...)s$/, '');

/** The words of a query, as the names of the images have them. */
const readWords = (query: string): string[] =>
  (
    query
      .toLowerCase()
      .replace(/spaceship|rocket/g, 'ship')
      .replaceAll('alien', 'character')
      .replaceAll('asteroid', 'meteor')
      .match(/[a-z\d]+/g) ?? []
  ).map(toSingular);

/** The image of the thing that the words name; colours and sizes choose between several. */
function findEntry(list: readonly CatalogEntry[], query: string): CatalogEntry | undefined {
  const tags = readWords(query).filter((word) => word.length > 2);
  let choice: CatalogEntry | undefined;
  let best = 0;
  for (const entry of list) {
    const [thing = '', ...details] = entry.name.toLowerCase().split('_').map(toSingular);
    // A snow man isn't a snowy platform.
    if (!tags.includes(thing)) continue;
    const score = tags.reduce((sum, tag) => sum + (tag === thing ? 4 : details.includes(tag) ? 1 : 0), 0);
    if (score <= best) continue;
    choice = entry;
    best = score;
  }
  return choice;
}

/**
 * Nobody looks at it before the game has it: an image that only shares a colour with what was wanted won't do, nor does a
 * landscape.
 */
export function findThing(root: string, query: string): SpriteAsset | undefined {
  const things = catalog(root).filter(({ name }) => !name.startsWith('background'));
  const entry = findEntry(things, query);
  return entry && load(entry);
}

/** What is wanted, or the first that can stand in for it: the query names them in this order, separated by commas. */
export function findAsset(list: readonly CatalogEntry[], query: string, fallback: string): SpriteAsset {
  const [wanted = '', ...others] = query.split(',').map((each) => each.trim());
  const found = findEntry(list, wanted);
  if (found) return load(found);
  const entries = others.map((other) => findEntry(list, other));
  const standIn = entries.find(Boolean) ?? list.find(({ name }) => name === fallback);
  if (!standIn) throw new Error('Bundled sprite missing.');
  return { ...load(standIn), ...(wanted && { standsFor: wanted }) };
}

/** Tells the user which images weren't found, and what is shown; empty if all were. */
export const describeMissing = (missing: readonly string[]): string =>
  missing.length > 0 ? `No picture found for ${missing.join(', ')}.` : '';

export const describeStandIns = (sprites: readonly SpriteAsset[]): string =>
  describeMissing(
    sprites.flatMap(({ name, standsFor }) =>
      standsFor ? `${standsFor} (${name.split('_')[0]} instead)` : [],
    ),
  );

const mostResults = 12;

/** They choose between several things, and say nothing of what is wanted. */
const looks = 'red green blue yellow purple cyan gold golden big large medium small little'.split(' ');

/** Sprites whose names have most of the words come first. Without a query, all are equal. */
export function searchCatalog(root: string, query: string): SpriteAsset[] {
  const words = readWords(text(query, 100));
  const things = words.filter((word) => !looks.includes(word));
  const needed = things.length > 0 ? things : words;
  return catalog(root)
    .map((entry) => ({ entry, name: entry.name.toLowerCase() }))
    .filter(({ name }) => !query.trim() || needed.some((word) => name.includes(word)))
    .map(({ entry, name }) => ({ entry, rank: words.filter((word) => name.includes(word)).length }))
    .sort((one, other) => other.rank - one.rank)
    .slice(0, mostResults)
    .map(({ entry }) => load(entry));
}

/** What to search for instead. */
export function describeNoResults(root: string, query: string): string {
  const things = new Set(catalog(root).map(({ name }) => name.split('_')[0]));
  return `${describeMissing([query])} These words find sprites: ${[...things].join(', ')}.`;
}

const emojiImages = 'https://cdn.jsdelivr.net/gh/twitter/twemoji@14.0.2/assets/72x72/';
const emojiSize = 72;
const mostEmojiBytes = 100_000;
const emojiTimeout = 6000;
const pngSignature = Buffer.from('89504e470d0a1a0a', 'hex');
const pngEnd = Buffer.from('49454e44ae426082', 'hex');

const isEmojiImage = (bytes: Buffer): boolean =>
  bytes.length >= 32 &&
  bytes.subarray(0, 8).equals(pngSignature) &&
  bytes.readUInt32BE(16) === emojiSize &&
  bytes.readUInt32BE(20) === emojiSize &&
  bytes.subarray(-8).equals(pngEnd);

/** The image of an emoji, or null: then the catalogue has to do. */
export async function onlineAsset(value: unknown, signal: AbortSignal): Promise<SpriteAsset | null> {
  if (typeof value !== 'string' || !/^\p{Extended_Pictographic}\uFE0F?$/u.test(value)) return null;
  const url = `${emojiImages}${value.codePointAt(0)!.toString(16)}.png`;
  const limited = limitTime(signal, emojiTimeout);
  try {
    const response = await fetch(url, { redirect: 'error', signal: limited });
    if (!response.ok || !response.headers.get('content-type')?.startsWith('image/png')) {
      await response.body?.cancel();
      return null;
    }
    const bytes = await readWhole(response, limited, mostEmojiBytes);
    return bytes && isEmojiImage(bytes) ? { name: `Twemoji ${value}`, bytes, url } : null;
  } catch {
    return null;
  }
}

export const preview = ({ name, role, bytes }: SpriteAsset): AssetPreview => ({
  name,
  role,
  src: `data:image/png;base64,${Buffer.from(bytes).toString('base64')}`,
});

/** Emojis may only be used with this line. */
export const credit =
  'Twemoji by Twitter and other contributors, CC BY 4.0 • https://creativecommons.org/licenses/by/4.0/';
/** Who made the images of the templates: nobody needs to be named for them. */
export const artAuthor = {
  name: 'Kelvaro contributors',
  address: 'https://creativecommons.org/publicdomain/zero/1.0/',
};
