import { shouldFetchResourceWithCredentials } from '../files/projectResourcesUrls';

/** Attributes name other elements as "#id" or "url(#id)", also where an animation brings them in later. */
const idPattern = /#([^\s"'();,]+)/g;
const cssEscape = /\\([\da-f]{1,6})\s?/gi;
const linkNamespace = 'http://www.w3.org/1999/xlink';

/**
 * How many elements a browser draws for an SVG image. A few nested `use` elements or patterns can unfold to billions, and
 * nothing stops the browser once it has started.
 */
export async function countSvgElements(picture: Document): Promise<number> {
  if (hidesContent(picture)) return Number.POSITIVE_INFINITY;
  const styledReferences = findStyledReferences(picture);
  const embeddedCounts = new Map<string, number>();
  for (const element of picture.getElementsByTagName('*')) {
    const link = getLink(element);
    if (!/^data:/i.test(link) || embeddedCounts.has(link)) continue;
    const embedded = await loadXml(link);
    embeddedCounts.set(link, embedded ? await countSvgElements(embedded) : 1);
  }

  /** Null while the element is being counted: browsers leave out what contains itself. */
  const counts = new Map<Element, number | null>();
  const countTarget = (id: string): number => {
    const target = picture.getElementById(decodeEscapes(id));
    return target ? count(target) : 0;
  };
  const count = (element: Element): number => {
    const known = counts.get(element);
    if (known !== undefined) return known ?? 0;
    counts.set(element, null);
    const link = getLink(element);
    let sum = 1 + (embeddedCounts.get(link) ?? 0);
    for (const child of element.children) sum += count(child);
    for (const { name, value } of element.attributes)
      if (name !== 'id' && !embeddedCounts.has(value))
        for (const id of findIds(value)) sum += countTarget(id);
    for (const id of styledReferences.get(element) ?? []) sum += countTarget(id);
    counts.set(element, sum);
    return sum;
  };
  return count(picture.documentElement);
}

/** The XML document at a URL, read as the browser reads an image. Null for other files; rejects if it can't be read. */
export function loadXml(url: string): Promise<Document | null> {
  const request = new XMLHttpRequest();
  return new Promise((resolve, reject) => {
    request.onload = () => {
      const { response } = request;
      resolve(response instanceof XMLDocument ? response : null);
    };
    request.onerror = () => reject(new Error(`Unable to read ${url.slice(0, 200)}.`));
    request.open('GET', url);
    request.withCredentials = shouldFetchResourceWithCredentials(url);
    request.responseType = 'document';
    request.send();
  });
}

const getLink = (element: Element): string =>
  element.getAttribute('href') ?? element.getAttributeNS(linkNamespace, 'href') ?? '';

const decodeCss = (style: string): string =>
  style.replace(cssEscape, (_, code) => String.fromCharCode(Number.parseInt(code, 16))).replaceAll('\\', '');
const findIds = (value: string): string[] =>
  [...decodeCss(value).matchAll(idPattern)].map(([, id = '']) => id);

/** Web pages and style sheets from elsewhere can't be counted. */
const hidesContent = (picture: Document): boolean =>
  [...picture.childNodes].some(({ nodeName }) => nodeName === 'xml-stylesheet') ||
  [...picture.getElementsByTagName('*')].some(
    ({ localName, textContent }) =>
      localName === 'foreignObject' ||
      (localName === 'style' && /@import/i.test(decodeCss(textContent ?? ''))),
  );

/** What the image's own style sheets refer to, by the element that they style. */
function findStyledReferences(picture: Document): Map<Element, string[]> {
  const found = new Map<Element, string[]>();
  for (const style of picture.getElementsByTagName('style')) {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(style.textContent);
    for (const rule of sheet.cssRules) {
      const ids = findIds(rule.cssText);
      if (ids.length === 0) continue;
      // Rules for a screen's size, for example, hold others, which may style anything.
      const selector = rule instanceof CSSStyleRule ? rule.selectorText : '*';
      for (const element of picture.querySelectorAll(selector))
        found.set(element, [...(found.get(element) ?? []), ...ids]);
    }
  }
  return found;
}

/** As browsers do it: what isn't a valid escape stays, and the rest is decoded all the same. ASCII only. */
export const decodeEscapes = (url: string): string =>
  url.replace(/%([0-7][\da-f])/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
