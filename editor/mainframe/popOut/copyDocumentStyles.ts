/** The theme's styles are left out: each window has a cache of its own for them, which follows the theme. */
const stylesSelector = 'style:not([data-emotion]), link[rel="stylesheet"]';

function readRules({ sheet }: HTMLStyleElement): string {
  try {
    return [...(sheet?.cssRules ?? [])].map(({ cssText }) => cssText).join('\n');
  } catch {
    // A sheet from another origin.
    return '';
  }
}

/** Keeps copies of a document's style sheets in another one, until the signal aborts. */
export function copyDocumentStyles(source: Document, target: Document, signal: AbortSignal): void {
  if (!source.head) {
    console.error('copyDocumentStyles: Source document has no head.');
    return;
  }
  // The copies stay before the target's own styles, which therefore win.
  const end = target.head.appendChild(target.createComment('end of the copied styles'));
  const copies = new Map<Element, Element>();

  const update = () => {
    for (const [original, copy] of copies) {
      if (original.isConnected) continue;
      copy.remove();
      copies.delete(original);
    }
    for (const original of source.head.querySelectorAll<HTMLStyleElement>(stylesSelector)) {
      if (copies.has(original)) continue;
      const copy = target.importNode(original, true);
      if (original.localName === 'style') copy.textContent ||= readRules(original);
      end.before(copy);
      copies.set(original, copy);
    }
  };
  update();
  const observer = new MutationObserver(update);
  observer.observe(source.head, { childList: true });
  signal.addEventListener('abort', () => observer.disconnect());
}
