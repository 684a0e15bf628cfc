import { existsSync, mkdirSync, readdirSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { basename, dirname, extname, isAbsolute, join, parse, resolve } from 'node:path';
import type { FileFilter, OpenDialogOptions, SaveDialogOptions } from '../api';
import { html, icons, type Markup, renderPage } from './html';

export type ChooserOptions =
  { kind: 'open'; options: OpenDialogOptions } | { kind: 'save'; options: SaveDialogOptions };

/** Either the next page to show, or what was chosen: an empty list when the dialog was cancelled. */
export type ChooserStep = { page: string } | { chosen: string[] };

const isFolder = (path: string): boolean => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

/** The folder to begin in, and the name that is proposed. */
export function getStart(defaultPath = ''): { folder: string; name: string } {
  if (!isAbsolute(defaultPath)) return { folder: homedir(), name: defaultPath };
  if (isFolder(defaultPath)) return { folder: defaultPath, name: '' };
  const folder = dirname(defaultPath);
  return { folder: isFolder(folder) ? folder : homedir(), name: basename(defaultPath) };
}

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

/** A name without an extension gets the first one that the dialog asks for. */
export function completeName(name: string, filters: FileFilter[] = []): string {
  const extension = filters[0]?.extensions[0];
  return extname(name) || !extension || extension === '*' ? name : `${name}.${extension}`;
}

function listFolder(folder: string, { kind, options }: ChooserOptions) {
  const properties: readonly string[] = options.properties ?? [];
  const showsFiles = kind === 'save' || !properties.includes('openDirectory');
  const entries = readdirSync(folder)
    .filter((name) => !name.startsWith('.') || properties.includes('showHiddenFiles'))
    .map((name) => ({ name, path: join(folder, name), isFolder: isFolder(join(folder, name)) }))
    .filter((entry) => entry.isFolder || (showsFiles && fits(entry.name, options.filters)));
  const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  return entries.sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || collator.compare(a.name, b.name));
}

const linkTo = (path: string, label: Markup | string): Markup =>
  html`<a href="?${new URLSearchParams({ folder: path })}">${label}</a>`;

/** Every folder on the way to this one. */
function renderWay(folder: string): Markup {
  const way = [folder];
  for (let path = folder; dirname(path) !== path; path = dirname(path)) way.unshift(dirname(path));
  return html`<nav>${way.map((path) => linkTo(path, `${parse(path).base || path} ›`))}</nav>`;
}

function render(chooser: ChooserOptions, folder: string, name: string, problem = ''): string {
  const { kind, options } = chooser;
  const properties: readonly string[] = options.properties ?? [];
  const choosesFolder = properties.includes('openDirectory');
  const choosesMany = properties.includes('multiSelections') && !choosesFolder;

  let entries: ReturnType<typeof listFolder> = [];
  let unreadable = '';
  try {
    entries = listFolder(folder, chooser);
  } catch (error) {
    unreadable = `This folder can't be shown: ${(error as Error).message}`;
  }
  const rows = entries.map((entry) => {
    if (entry.isFolder) return html`<li>${linkTo(entry.path, html`${icons.folder}${entry.name}`)}</li>`;
    if (kind === 'save')
      return html`<li><a href="?${new URLSearchParams({ folder, name: entry.name })}">${icons.file}${entry.name}</a></li>`;
    const type = choosesMany ? 'checkbox' : 'radio';
    return html`<li><label><input type="${type}" name="path" value="${entry.path}">${entry.name}</label></li>`;
  });
  const label =
    options.buttonLabel ?? (kind === 'save' ? 'Save' : choosesFolder ? 'Choose this folder' : 'Open');
  return renderPage(
    options.title ?? label,
    html`<form style="display: contents"><input type="hidden" name="folder" value="${folder}">
      <header>${linkTo(homedir(), icons.home)}${renderWay(folder)}</header>
      <main><p>${options.message}</p><p role="alert">${problem || unreadable}</p><ul>${rows}</ul></main>
      <footer class="reversed">
        <button class="main" name="action" value="choose">${label}</button>
        <button name="action" value="cancel" data-cancel>Cancel</button>
        ${(kind === 'save' || choosesFolder) && html`<button name="action" value="create">New folder…</button>`}
        ${kind === 'save' && html`<input name="name" aria-label="Name" value="${name}" autofocus>`}
      </footer></form>`,
  );
}

const renderQuestion = (folder: string, name: string): string =>
  renderPage(
    'Replace the file?',
    html`<main><h1>${name} exists already. Do you want to replace it?</h1></main>
      <form><input type="hidden" name="folder" value="${folder}"><input type="hidden" name="name" value="${name}">
      <footer><button data-cancel autofocus>Cancel</button>
      <button class="main" name="action" value="replace">Replace</button></footer></form>`,
  );

const renderNewFolder = (folder: string): string =>
  renderPage(
    'New folder',
    html`<main><h1>New folder in ${folder}</h1></main>
      <form><input type="hidden" name="folder" value="${folder}">
      <footer class="reversed"><button class="main" name="action" value="createNow">Create</button>
      <button name="action" value="back" data-cancel>Cancel</button>
      <input name="newFolder" aria-label="Name" autofocus></footer></form>`,
  );

/** Answers one step of the person in the dialog: a folder opened, a name typed, a button pressed. */
export function takeStep(chooser: ChooserOptions, query: URLSearchParams): ChooserStep {
  const { kind, options } = chooser;
  const start = getStart(options.defaultPath);
  const folder = resolve(query.get('folder') ?? start.folder);
  const name = query.get('name') ?? start.name;
  const show = (problem?: string): ChooserStep => ({ page: render(chooser, folder, name, problem) });

  switch (query.get('action')) {
    case 'cancel':
      return { chosen: [] };
    case 'create':
      return { page: renderNewFolder(folder) };
    case 'createNow': {
      const created = join(folder, query.get('newFolder')?.trim() || 'New folder');
      try {
        mkdirSync(created);
      } catch (error) {
        return show(`The folder could not be created: ${(error as Error).message}`);
      }
      return { page: render(chooser, created, name) };
    }
    case 'choose':
    case 'replace': {
      if (kind === 'save') {
        if (!name.trim()) return show('Enter a name.');
        const path = resolve(folder, completeName(name.trim(), options.filters));
        if (existsSync(path) && query.get('action') !== 'replace')
          return { page: renderQuestion(dirname(path), basename(path)) };
        return { chosen: [path] };
      }
      if (options.properties?.includes('openDirectory')) return { chosen: [folder] };
      const paths = query.getAll('path');
      return paths.length > 0 ? { chosen: paths } : show('Choose a file.');
    }
    default:
      return show();
  }
}
