/** The pages of the shell's own dialogs are written by the main process, and need no bridge to it. */
import { runDialogPage } from './dialogPage';
import { getLook } from './look';

class Markup {
  constructor(readonly text: string) {}
}

export type { Markup };

const write = (value: unknown): string => {
  if (value instanceof Markup) return value.text;
  if (Array.isArray(value)) return value.map(write).join('');
  if (value === undefined || value === null || value === false) return '';
  return String(value).replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
};

/** Interpolated values are escaped; only results of this function are treated as markup. */
export const html = (parts: TemplateStringsArray, ...values: unknown[]): Markup =>
  new Markup(parts.reduce((text, part, index) => text + write(values[index - 1]) + part));

const drawIcon = (path: string): Markup =>
  new Markup(
    `<svg width="18" height="18" viewBox="0 0 18 18" fill="none" stroke="currentColor" stroke-linejoin="round" aria-hidden="true"><path d="${path}"/></svg>`,
  );
export const icons = {
  home: drawIcon('M2 9l7-6 7 6M4 8v7h10V8'),
  folder: drawIcon('M2 5h5l2 2h7v8H2z'),
  file: drawIcon('M4 2h7l3 3v11H4zM11 2v3h3'),
};

export interface DialogPage {
  title: string;
  body: Markup;
}

/** The whole document, on the background of the window that the dialog belongs to. */
export const renderPage = ({ title, body }: DialogPage, background: string): string => {
  const style = new Markup(`<style>${getLook(background)}</style>`);
  const script = new Markup(`<script>(${runDialogPage})()</script>`);
  return html`<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title>${style}<body>${body}${script}</body></html>`
    .text;
};
