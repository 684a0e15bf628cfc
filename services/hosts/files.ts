/** The file hosts of the store: lists, assets, and the files that assets name. */
import { readdirSync, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { zipSync } from 'fflate';
import { isOwned } from '../api/asset';
import { modelPicturesFolder, packs, templatesFolder } from '../catalogue/packs';
import { findSlugOfGameTemplate } from '../catalogue/products';
import type { HostedRequest } from './hosts';

/**
 * Keyed by extension with its dot, in lower case, as extname returns it: "hero.png" looks up
 * ".png". An extension without an entry, "HERO.PNG" included, is sent as application/octet-stream.
 */
export const contentTypes: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.glb': 'model/gltf-binary',
  '.jpg': 'image/jpeg',
  '.m4a': 'audio/mp4',
  '.ogg': 'audio/ogg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.woff2': 'font/woff2',
};

/** The catalogue takes a second to make, and most tests don't need it. */
const loadCatalogue = () => import('../catalogue');

/**
 * Only undefined means "not found". An empty list or any other falsy record would still go out
 * with status 200.
 */
const sendRecord = ({ sendJson }: HostedRequest, record: unknown): void =>
  record === undefined ? sendJson(404, {}) : sendJson(200, record);

async function sendFile({ response }: HostedRequest, folder: string, path: string): Promise<void> {
  // Callers that decode the path do so first, so "..%2Fx" arrives here as the two segments ".."
  // and "x" and gets a 404 without a read. Only a whole segment counts: "a..b.png" passes.
  const isInside = !path.split('/').includes('..');
  // A missing file and a folder both make readFile reject, and null turns either into the same
  // 404. An empty file is still a Buffer, which is truthy, so it is sent with status 200.
  const content = isInside ? await readFile(join(folder, path)).catch(() => null) : null;
  if (!content) return void response.writeHead(404).end();
  response.writeHead(200, { 'Content-Type': contentTypes[extname(path)] ?? 'application/octet-stream' });
  response.end(content);
}

/**
 * The slug becomes part of the checked path instead of the folder, so that the test for ".." in
 * sendFile covers it as well.
 */
const sendFileOfTemplate = (hosted: HostedRequest, slug: string, path: string): Promise<void> =>
  sendFile(hosted, templatesFolder, `${slug}/${path}`);

/** What follows the start of a host's URLs. */
export const splitPath = ({ pathname }: URL, start: string): string[] =>
  decodeURIComponent(pathname).replace(start, '').split('/');

/** "/files/model-pictures/airfield-drift/car.png" */
export const serveModelPictures = (hosted: HostedRequest): Promise<void> =>
  sendFile(
    hosted,
    modelPicturesFolder,
    decodeURIComponent(hosted.url.pathname).replace('/files/model-pictures/', ''),
  );

/** "/files/assets-database/lists/packs.json", "…/assets/ID.json" or "…/extensions/NAME.json". */
export async function serveAssetsDatabase(hosted: HostedRequest): Promise<void> {
  // "lists/packs.json" gives the kind "lists" and the name "packs.json", from which the id "packs"
  // follows. Any kind other than "lists" and "extensions" is looked up among the assets.
  const [kind, name = ''] = hosted.url.pathname.replace('/files/assets-database/', '').split('/');
  const { getCatalogue } = await loadCatalogue();
  const { lists, assets, extensions } = getCatalogue();
  const id = name.replace(/\.json$/, '');
  // A Map has just the object's own entries. Indexing the object itself would also find inherited
  // names, such as "constructor".
  if (kind === 'lists') return sendRecord(hosted, new Map<string, unknown>(Object.entries(lists)).get(id));
  if (kind === 'extensions') return sendRecord(hosted, extensions.get(id));
  const found = assets.get(id);
  // An asset with an assetPackId is answered like an unknown one: 404. Those of packs are
  // requested through servePrivateAssets, which wants a token.
  sendRecord(hosted, found?.header.assetPackId ? undefined : found?.asset);
}

/** "/files/public-assets/SLUG/assets/hero.png": a file of a starter template. */
export async function servePublicAssets(hosted: HostedRequest): Promise<void> {
  const [slug = '', ...path] = splitPath(hosted.url, '/files/public-assets/');
  // A pack that has an id shows only its preview here; its other files go through
  // servePrivateAssets. Slugs of packs without an id, and slugs that aren't in packs at all, pass
  // on to the template's folder.
  if (packs.find((pack) => pack.slug === slug)?.id && path.join('/') !== 'preview.png')
    return void hosted.response.writeHead(404).end();
  await sendFileOfTemplate(hosted, slug, path.join('/'));
}

/** "/files/examples/all.json", or a file of an example: "/files/examples/SLUG/assets/hero.png". */
export async function serveExamples(hosted: HostedRequest): Promise<void> {
  const [slug = '', ...path] = splitPath(hosted.url, '/files/examples/');
  const { examples } = hosted.state;
  // This comes before the search by slug, because "all.json" stands where a slug would and would
  // otherwise end in a 404.
  if (slug === 'all.json') return sendRecord(hosted, examples);
  if (!examples.some((example) => example.slug === slug)) return void hosted.response.writeHead(404).end();
  // All of them are this game.
  const template = 'cloud-hopper';
  const file = path.join('/');
  // The project file is named after its template, so for the example "my-game" the path
  // "my-game/my-game.json" reads "cloud-hopper/cloud-hopper.json". Other files keep their names.
  await sendFileOfTemplate(hosted, template, file === `${slug}.json` ? `${template}.json` : file);
}

/** "/files/store-resources/star.svg" */
export async function serveStoreResources({ url, send, response }: HostedRequest): Promise<void> {
  const { resourceFiles } = await loadCatalogue();
  // The map holds functions, so a picture is drawn when it is requested.
  const draw = resourceFiles.get(url.pathname.replace('/files/store-resources/', ''));
  if (draw) send(200, 'image/svg+xml', draw());
  else response.writeHead(404).end();
}

/**
 * Relative to the working directory, so the process must run from the folder that contains "app".
 * The folder must hold files only, as readFileSync throws on a subfolder.
 */
const soundsFolder = 'app/www/templates/cloud-hopper/assets/sfx';
const zipSounds = (): Uint8Array =>
  zipSync(
    Object.fromEntries(
      readdirSync(soundsFolder).map((file) => [file, new Uint8Array(readFileSync(join(soundsFolder, file)))]),
    ),
  );

/** "/files/private-assets/PACK/ASSET.json?token=…", and the files of the pack. Real hosts answer 404, too. */
export async function servePrivateAssets(hosted: HostedRequest): Promise<void> {
  const [packId = '', ...path] = splitPath(hosted.url, '/files/private-assets/');
  const { state, url, response } = hosted;
  const userId = state.assetTokens.get(url.searchParams.get('token') ?? '');
  // Ownership is looked up for each request, so a token alone doesn't open a pack that its user
  // doesn't own.
  if (!userId || !isOwned(state, userId, packId)) return void response.writeHead(404).end();
  if (path.join('/') === 'resources/audio.zip') return hosted.send(200, 'application/zip', zipSounds());
  const { getCatalogue } = await loadCatalogue();
  const pack = packs.find(({ id }) => id === packId);
  if (!pack) return void response.writeHead(404).end();
  const asset = path.length === 1 && getCatalogue().assets.get(path[0]!.replace(/\.json$/, ''));
  if (asset) sendRecord(hosted, asset.asset);
  else await sendFileOfTemplate(hosted, pack.slug, path.join('/'));
}

/** "/files/private-game-templates/ID/game.json?token=…", and the files of the game. */
export async function servePrivateGameTemplates(hosted: HostedRequest): Promise<void> {
  const [id = '', ...path] = splitPath(hosted.url, '/files/private-game-templates/');
  const { state, url, response } = hosted;
  const userId = state.assetTokens.get(url.searchParams.get('token') ?? '');
  const slug = findSlugOfGameTemplate(id);
  // An unknown game, an unknown token and a game that the user doesn't own all get the same 404.
  if (!slug || !userId || !isOwned(state, userId, id)) return void response.writeHead(404).end();
  const file = path.join('/');
  // Clients ask for "game.json" whatever the game is, while the file on disk is named after the
  // slug.
  await sendFileOfTemplate(hosted, slug, file === 'game.json' ? `${slug}.json` : file);
}
