/** The pages of the shell's own dialogs are written by the main process, and need no bridge to it. */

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

/** Values are texts, whatever they hold; only what came out of here before is markup. */
export const html = (parts: TemplateStringsArray, ...values: unknown[]): Markup =>
  new Markup(parts.reduce((text, part, index) => text + write(values[index - 1]) + part));

const style = new Markup(`<style>
  :root { color-scheme: light dark; font: 14px/1.5 system-ui, sans-serif; --line: color-mix(in srgb, currentColor 20%, transparent); }
  body { margin: 0; height: 100vh; display: flex; flex-direction: column; }
  main { flex: 1; overflow: auto; padding: 20px 24px; }
  header, footer { display: flex; gap: 8px; padding: 12px 24px; align-items: center; flex-wrap: wrap; }
  header { border-bottom: 1px solid var(--line); }
  footer { border-top: 1px solid var(--line); justify-content: flex-end; }
  /* The first button of a form is the one that Enter presses. */
  footer.reversed { flex-direction: row-reverse; justify-content: flex-start; }
  h1 { font-size: 15px; margin: 0 0 6px; white-space: pre-wrap; overflow-wrap: anywhere; }
  p { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere; opacity: 0.8; }
  button, input, select { font: inherit; padding: 5px 12px; border-radius: 6px; border: 1px solid var(--line); }
  button { cursor: pointer; min-width: 76px; }
  button.main { background: #5b4bd6; border-color: #5b4bd6; color: white; }
  footer input { flex: 1; }
  ul { list-style: none; margin: 0; padding: 0; }
  li a, li label { display: flex; gap: 10px; padding: 5px 8px; border-radius: 6px; color: inherit; text-decoration: none; }
  li a:hover, li label:hover { background: var(--line); }
  nav { display: flex; flex-wrap: wrap; gap: 2px 6px; }
  header a { color: inherit; }
  svg { flex: none; opacity: 0.7; }
</style>`);

/** Escape leaves by the element that says so, and a double click on a file chooses it. */
const script = new Markup(`<script>
  addEventListener('keydown', (event) => { if (event.key === 'Escape') document.querySelector('[data-cancel]')?.click(); });
  addEventListener('dblclick', (event) => { if (event.target.closest('label')) document.querySelector('.main').click(); });
</script>`);

const drawIcon = (path: string): Markup =>
  new Markup(
    `<svg width="18" height="18" viewBox="0 0 18 18" fill="none" stroke="currentColor"><path d="${path}"/></svg>`,
  );
export const icons = {
  home: drawIcon('M2 9l7-6 7 6M4 8v7h10V8'),
  folder: drawIcon('M2 5h5l2 2h7v8H2z'),
  file: drawIcon('M4 2h7l3 3v11H4z'),
};

export const renderPage = (title: string, body: Markup): string =>
  html`<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title>${style}<body>${body}${script}</body></html>`
    .text;
