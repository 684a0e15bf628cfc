/*
 * Builds the pages of the file chooser and decides what follows from each action in them. Nothing
 * is remembered between steps: links and forms carry the folder and the name in their query,
 * takeStep reads them back, and getStart supplies them for the first page. A step ends in another
 * page or in the chosen paths. Choosing passes through choose, which asks before an existing file
 * is replaced, unless a path typed into an open dialog already names a file.
 */
import { mkdir } from 'node:fs/promises';
import { homedir } from 'node:os';
import { basename, dirname, extname, isAbsolute, join, parse, resolve } from 'node:path';
import type { FileFilter, OpenDialogOptions, SaveDialogOptions } from '../api';
import { getStats, isFolder, isWithinReach } from '../system/getStats';
import { type DialogPage, html, icons, type Markup } from './html';
import { type FolderEntry, formatSize, listFolder, listPlaces } from './listFolder';

export type ChooserOptions =
  { kind: 'open'; options: OpenDialogOptions } | { kind: 'save'; options: SaveDialogOptions };

/** Either the next page to show, or what was chosen: an empty list when the dialog was cancelled. */
export type ChooserStep = { page: DialogPage } | { chosen: string[] };

/** The folder to start in, and the name that is proposed. */
export interface ChooserStart {
  folder: string;
  name: string;
}

export async function getStart(defaultPath = ''): Promise<ChooserStart> {
  // A bare name such as "b.json", or nothing at all, is proposed in the home folder.
  if (!isAbsolute(defaultPath)) return { folder: homedir(), name: defaultPath };
  const [folder, name] = [dirname(defaultPath), basename(defaultPath)];
  // The parent folder is checked first. If it can't be reached, the name is still worth keeping.
  if (!(await isWithinReach(folder))) return { folder: homedir(), name };
  return (await isWithinReach(defaultPath)) ? { folder: defaultPath, name: '' } : { folder, name };
}

/**
 * The extensions of all filters count together, without regard to case. No extensions, or a "*",
 * let any name pass. Just the last part of a name is compared: "a.tar.gz" has "gz".
 */
const fits = (name: string, filters: FileFilter[] = []): boolean => {
  const extensions = filters.flatMap((filter) =>
    filter.extensions.map((extension) => extension.toLowerCase()),
  );
  return (
    extensions.length === 0 ||
    extensions.includes('*') ||
    extensions.includes(extname(name).slice(1).toLowerCase())
  );
};

/** A name gets the first extension that the dialog asks for, unless it has one of them. */
export function completeName(name: string, filters: FileFilter[] = []): string {
  // The first extension exists whenever it is needed, because a name fits when there are no
  // extensions. It is appended and replaces nothing: "v1.2" becomes "v1.2.json".
  return fits(name, filters) ? name : `${name}.${filters.flatMap(({ extensions }) => extensions)[0]}`;
}

/**
 * The cast lets one check serve both kinds of options, whose lists of properties have different
 * types.
 */
const choosesFolder = ({ options }: ChooserOptions): boolean =>
  (options.properties as readonly string[] | undefined)?.includes('openDirectory') ?? false;

async function listEntries(folder: string, chooser: ChooserOptions): Promise<FolderEntry[]> {
  const { properties = [], filters } = chooser.options;
  const showsHidden = (properties as readonly string[]).includes('showHiddenFiles');
  // Folders ignore the filters, since the files that fit may be inside them, but hidden ones are
  // left out like hidden files. When a folder is to be chosen, no files are listed.
  return (await listFolder(folder)).filter(
    ({ name, isFolder }) =>
      (showsHidden || !name.startsWith('.')) &&
      (isFolder || (!choosesFolder(chooser) && fits(name, filters))),
  );
}

/**
 * A link with nothing but a query keeps the path of the page's URL, which holds the secret that
 * identifies the dialog.
 */
const linkTo = (folder: string): string => `?${new URLSearchParams({ folder })}`;

/** The breadcrumbs to this folder. Going back selects the folder that was left. */
function renderWay(folder: string): Markup {
  const way = [folder];
  // At the root, dirname returns its argument, which ends the loop. "/a/b" gives "/", "/a" and
  // "/a/b".
  for (let path = folder; dirname(path) !== path; path = dirname(path)) way.unshift(dirname(path));
  const links = way.map((path, index) => {
    const selected = way[index + 1];
    const link = selected ? `${linkTo(path)}&${new URLSearchParams({ selected })}` : linkTo(path);
    // The last link but one is the parent, which the page's script clicks for Backspace and
    // Alt+ArrowUp. The root has a single link and so no parent; its base is empty, so its path is
    // shown instead.
    return html`<a href="${link}" ${index === way.length - 2 && html`data-parent`}>${parse(path).base || path}</a>`;
  });
  return html`<nav aria-label="Folder">${links}</nav>`;
}

const renderPlaces = async (folder: string): Promise<Markup[]> =>
  (await listPlaces()).map(
    ({ name, path }, index) =>
      html`<a href="${linkTo(path)}" ${path === folder && html`aria-current="true"`}>${index === 0 ? icons.home : icons.folder}${name}</a>`,
  );

function renderEntry(
  { name, path, isFolder, size, modified }: FolderEntry,
  type: string,
  selected: string,
): Markup {
  // The page's script follows this link when the entry is opened. Entries without it are files,
  // which are checked and submitted.
  const link = isFolder && html`data-link="${linkTo(path)}"`;
  return html`<li><label title="${name}">
    <input type="${type}" name="path" value="${path}" data-name="${name}" ${link} ${path === selected && html`checked`}>
    ${isFolder ? icons.folder : icons.file}<span class="name">${name}</span>
    <small>${!isFolder && formatSize(size)}</small>
    <small class="time">${modified?.toLocaleDateString(undefined, { dateStyle: 'medium' })}</small></label></li>`;
}

/**
 * What can differ between two pages of the same chooser. The selected value is a full path,
 * compared with those of the entries.
 */
interface Shown {
  folder: string;
  name: string;
  selected?: string;
  problem?: string;
}

async function render(
  chooser: ChooserOptions,
  { folder, name, selected = '', problem }: Shown,
): Promise<DialogPage> {
  const { kind, options } = chooser;
  // Several files can be chosen at once, but not several folders.
  const isMultiple =
    kind === 'open' && !!options.properties?.includes('multiSelections') && !choosesFolder(chooser);
  const makesFolders = kind === 'save' || choosesFolder(chooser);

  let entries: FolderEntry[] = [];
  let state = '';
  // An unreadable folder still gets a page, with the reason in place of the list, so that the user
  // can go elsewhere or cancel.
  try {
    entries = await listEntries(folder, chooser);
    if (entries.length === 0) state = 'There is nothing here to choose.';
  } catch (error) {
    state = `This folder can't be shown: ${(error as Error).message}`;
  }
  const rows = entries.map((entry) => renderEntry(entry, isMultiple ? 'checkbox' : 'radio', selected));
  const label =
    options.buttonLabel ?? (kind === 'save' ? 'Save' : choosesFolder(chooser) ? 'Choose' : 'Open');
  // The form is sent as a query, including the hidden path field. The main button comes first in
  // the markup because Enter in a text field presses a form's first submit button.
  return {
    title: options.title ?? label,
    body: html`<form><input type="hidden" name="folder" value="${folder}">
      <header>${renderWay(folder)}
        <input type="text" name="go" aria-label="Path" value="${folder}" hidden spellcheck="false"></header>
      <div class="columns"><aside>${await renderPlaces(folder)}</aside>
        <main><p>${options.message}</p><p role="alert">${problem}</p><p>${state}</p><ul>${rows}</ul></main></div>
      <footer class="reversed">
        <button class="main" name="action" value="choose">${label}</button>
        <button name="action" value="cancel" data-cancel>Cancel</button>
        ${makesFolders && html`<button class="quiet" name="action" value="create">New folder…</button>`}
        ${kind === 'save' && html`<input type="text" name="name" aria-label="Name" value="${name}" spellcheck="false">`}
      </footer></form>`,
  };
}

/**
 * Cancel has no action of its own: it submits the folder and name alone, which leads back to the
 * chooser with both intact.
 */
const renderQuestion = (folder: string, name: string): DialogPage => ({
  title: 'Replace the file?',
  body: html`<main><h1>${name} exists already. Do you want to replace it?</h1></main>
    <form><input type="hidden" name="folder" value="${folder}"><input type="hidden" name="name" value="${name}">
    <footer><button data-cancel autofocus>Cancel</button>
    <button class="main" name="action" value="replace">Replace</button></footer></form>`,
});

/**
 * The name typed for the file travels along in a hidden field, so it is still there after the
 * folder is created or the user goes back.
 */
const renderNewFolder = (folder: string, name: string): DialogPage => ({
  title: 'New folder',
  body: html`<main><h1>New folder in ${folder}</h1></main>
    <form><input type="hidden" name="folder" value="${folder}"><input type="hidden" name="name" value="${name}">
    <footer class="reversed"><button class="main" name="action" value="createNow">Create</button>
    <button name="action" value="back" data-cancel>Cancel</button>
    <input type="text" name="newFolder" aria-label="Name" autofocus></footer></form>`,
});

/** Resolves a typed path: relative to the folder shown, or to "~", the home folder. */
const resolveTyped = (folder: string, typed: string): string =>
  resolve(folder, typed.trim().replace(/^~(?=$|[\\/])/, homedir()));

/** Handles one action of the user in the dialog: a folder opened, a name typed, a button pressed. */
export async function takeStep(
  chooser: ChooserOptions,
  start: ChooserStart,
  query: URLSearchParams,
): Promise<ChooserStep> {
  // The query wins over the start, which matters for the first page only. Resolving also
  // normalises the path, which the comparison with a typed path below relies on.
  const folder = resolve(query.get('folder') ?? start.folder);
  const name = query.get('name') ?? start.name;
  // A proposed name selects the file of that name, if it is listed. With an empty name this is the
  // folder itself, which matches no entry.
  const selected = query.get('selected') ?? resolve(folder, name);
  const show = async (change: Partial<Shown> = {}): Promise<ChooserStep> => ({
    page: await render(chooser, { folder, name, selected, ...change }),
  });

  switch (query.get('action')) {
    case 'cancel':
      return { chosen: [] };
    case 'create':
      return { page: renderNewFolder(folder, name) };
    case 'createNow': {
      // A blank name falls back to the default too, as trimming leaves an empty string.
      const created = join(folder, query.get('newFolder')?.trim() || 'New folder');
      try {
        // Not recursive, so an existing folder is an error and not silently accepted.
        await mkdir(created);
      } catch (error) {
        return show({ problem: `The folder could not be created: ${(error as Error).message}` });
      }
      return show({ folder: created });
    }
    case 'choose': {
      const typed = resolveTyped(folder, query.get('go') ?? '');
      // An untouched path field still holds the shown folder, and a missing one resolves to it. In
      // both cases the selection and the name count instead.
      if (typed === folder) return choose(chooser, folder, name, query.getAll('path'), show);
      const found = await getStats(typed);
      if (found?.isDirectory()) return show({ folder: typed });
      // A path typed while saving is split, so "/a/b" goes through the same completion and
      // question as the name "b" in "/a".
      if (chooser.kind === 'save') return choose(chooser, dirname(typed), basename(typed), [], show);
      return found ? { chosen: [typed] } : show({ problem: `There is no ${typed}.` });
    }
    case 'replace':
      // The question was asked about the completed name, so it needs no completion here.
      return { chosen: [resolve(folder, name)] };
    default:
      return show();
  }
}

async function choose(
  chooser: ChooserOptions,
  folder: string,
  name: string,
  paths: string[],
  show: (change: Partial<Shown>) => Promise<ChooserStep>,
): Promise<ChooserStep> {
  if (chooser.kind === 'save') {
    if (!name.trim()) return show({ problem: 'Enter a name.' });
    // The name may itself be a path, such as "sub/x" or "~/x". It is completed before the lookup,
    // so that the question concerns the file that would really be written.
    const path = resolveTyped(folder, completeName(name.trim(), chooser.options.filters));
    const found = await getStats(path);
    if (found?.isDirectory()) return show({ folder: path, name: '' });
    return found ? { page: renderQuestion(dirname(path), basename(path)) } : { chosen: [path] };
  }
  // Without a selected entry, the folder that is shown is the choice.
  if (choosesFolder(chooser)) return { chosen: [paths[0] ?? folder] };
  const areFolders = await Promise.all(paths.map(isFolder));
  // If files and folders are both checked, the files are chosen and the folders dropped. With
  // folders alone, the first is opened.
  const files = paths.filter((_path, index) => !areFolders[index]);
  if (files.length > 0) return { chosen: files };
  return show(paths[0] ? { folder: paths[0] } : { problem: 'Choose a file.' });
}
