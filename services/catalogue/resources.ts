/** Sounds, fonts and icons of the store: those of the starter templates, and the drawings from which these are made. */
import { readdirSync, readFileSync } from 'node:fs';
import { basename, extname, join } from 'node:path';
import type { StoreResource } from '@editor/services/asset';
import { pictures } from '../../scripts/content/art';
import { author, license, packs, templatesFolder } from './packs';

/** In seconds. The last page of an Ogg file tells how many samples there are, and its first one their rate. */
function readOggDuration(file: Buffer): number {
  const rate = file.readUInt32LE(file.indexOf('vorbis') + 11);
  return Number(file.readBigUInt64LE(file.lastIndexOf('OggS') + 6)) / rate;
}

/** The movie header of an MPEG-4 file has its length, in units of which it has the number in a second. */
function readMpeg4Duration(file: Buffer): number {
  const header = file.indexOf('mvhd');
  return file.readUInt32BE(header + 20) / file.readUInt32BE(header + 16);
}

const toWords = (fileName: string): string => basename(fileName, extname(fileName)).replaceAll(/[_-]/g, ' ');

function listSounds(): StoreResource[] {
  const freePacks = packs.filter(({ id }) => id === undefined);
  const sounds = freePacks.flatMap(({ slug, name }) =>
    (['sfx', 'music'] as const).flatMap((folder) => {
      const path = join(templatesFolder, slug, 'assets', folder);
      return readdirSync(path).map((file): StoreResource => {
        const content = readFileSync(join(path, file));
        return {
          url: `{server}/files/public-assets/${slug}/assets/${folder}/${file}`,
          name: toWords(file),
          type: 'audio',
          license,
          authors: [author],
          tags: [folder === 'music' ? 'music' : 'sound', name.toLowerCase()],
          metadata: {
            type: folder === 'music' ? 'music' : 'sound',
            duration: file.endsWith('.ogg') ? readOggDuration(content) : readMpeg4Duration(content),
          },
        };
      });
    }),
  );
  // Several games have the same ones.
  return [...new Map(sounds.map((sound) => [sound.name, sound])).values()];
}

/** What it looks like, as an image that brings the font along. */
function drawFontSample(): string {
  const font = readFileSync(join(templatesFolder, 'cloud-hopper/assets/fredoka.woff2')).toString('base64');
  return `<svg xmlns="http://www.w3.org/2000/svg" width="620" height="60"><style>@font-face{font-family:F;src:url(data:font/woff2;base64,${font})}</style><text x="10" y="41" font-family="F" font-size="32">The quick brown fox jumps over it</text></svg>`;
}

/** By the names of their files. */
export const resourceFiles: ReadonlyMap<string, () => string> = new Map([
  ['fredoka.svg', drawFontSample],
  ...Object.entries(pictures).map(([name, { width, height, content }]): [string, () => string] => [
    `${name}.svg`,
    () =>
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  ]),
]);

const getFileUrl = (name: string): string => `{server}/files/store-resources/${name}`;

const listIcons = (): StoreResource[] =>
  Object.keys(pictures).map((name) => ({
    url: getFileUrl(`${name}.svg`),
    name: toWords(name),
    type: 'svg',
    license,
    authors: [author],
    tags: [],
  }));

export const makeResourceLists = () => ({
  resources: listIcons(),
  resourcesV2: [
    ...listSounds(),
    {
      url: '{server}/files/public-assets/cloud-hopper/assets/fredoka.woff2',
      name: 'fredoka.woff2',
      type: 'font',
      license: 'SIL Open Font License 1.1 (OFL)',
      authors: [author],
      tags: [],
      previewImageUrl: getFileUrl('fredoka.svg'),
      metadata: { supportedAlphabets: ['en', 'fr', 'de', 'es', 'he_limited'] },
    } satisfies StoreResource,
  ],
});
