import { ignoreStrayClicks } from '@runtime/pages/strayClicks';

/** Makes an element of the page with these properties. */
export const makeElement = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
): HTMLElementTagNameMap[Tag] => Object.assign(document.createElement(tag), properties);

const style = `
.vnrt-overlay { position: absolute; inset: 0; z-index: 10; display: flex; align-items: center; justify-content: center;
  background: #0009; font: 16px/1.4 system-ui, sans-serif; color: #fff; cursor: default; }
.vnrt-overlay > section { box-sizing: border-box; width: min(440px, 94%); max-height: 94%; overflow-y: auto; padding: 20px;
  border-radius: 12px; background: #1d1d26; box-shadow: 0 8px 40px #000a; }
.vnrt-overlay h1 { margin: 0 0 12px; font-size: 20px; overflow-wrap: anywhere; }
.vnrt-overlay p { margin: 8px 0; color: #c9c9d6; }
.vnrt-overlay ul { margin: 0 0 12px; padding: 0; list-style: none; }
.vnrt-overlay li { display: flex; align-items: center; gap: 12px; padding: 8px 0; border-bottom: 1px solid #fff2; }
.vnrt-overlay li > span { flex: 1; overflow-wrap: anywhere; }
.vnrt-overlay form, .vnrt-overlay footer { display: flex; flex-wrap: wrap; gap: 8px; }
.vnrt-overlay input, .vnrt-overlay select { flex: 1 1 100%; box-sizing: border-box; min-width: 0; padding: 10px; border: 1px solid #fff5;
  border-radius: 8px; background: #0004; color: inherit; font: inherit; }
.vnrt-overlay option { background: #1d1d26; }
.vnrt-overlay button { padding: 8px 16px; border: 0; border-radius: 8px; background: #fff2; color: inherit; font: inherit;
  cursor: pointer; }
.vnrt-overlay button.vnrt-main, .vnrt-overlay form > button:first-of-type { background: #6d5cf5; }
.vnrt-overlay button:hover { filter: brightness(1.2); }
.vnrt-overlay button:disabled { opacity: 0.5; cursor: default; filter: none; }
.vnrt-overlay :focus-visible { outline: 2px solid #fff; outline-offset: 2px; }
`;

/** A window over the game, which gets none of its clicks, touches and keys. */
export function makeOverlay(
  parent: HTMLElement,
  title: string,
): { element: HTMLElement; content: HTMLElement } {
  if (!document.getElementById('vnrt-overlay-style'))
    document.head.append(makeElement('style', { id: 'vnrt-overlay-style', textContent: style }));
  const element = makeElement('div', { className: 'vnrt-overlay' });
  ignoreStrayClicks(element);
  const content = makeElement('section');
  content.setAttribute('role', 'dialog');
  content.setAttribute('aria-label', title);
  content.append(makeElement('h1', { textContent: title }));
  element.append(content);
  for (const type of ['keydown', 'mousedown', 'touchstart', 'touchmove', 'wheel', 'contextmenu'])
    element.addEventListener(type, (event) => event.stopPropagation());
  parent.append(element);
  return { element, content };
}
