export interface MessageRoute {
  route: string;
  routeArguments: Record<string, string>;
}

/** The place in the editor to which a link leads. Null for one to anything else. */
export function readEditorLink(url: string, webEditorUrl: string): MessageRoute | null {
  if (webEditorUrl === '' || !url.startsWith(webEditorUrl) || !URL.canParse(url)) return null;
  const { 'initial-dialog': route, ...routeArguments } = Object.fromEntries(new URL(url).searchParams);
  return route ? { route, routeArguments } : null;
}

/** An image inside a link: `[![text](source)](target)`. */
const linkedImage = /\[(!\[[^\]]+\]\([^)]+\))\]\(([^)]+)\)/;

/**
 * Reads the message of an announcement. A linked image makes all of it clickable; when its link leads to a place in the
 * editor, that is opened here in place of a page.
 */
export function parseAnnouncementMarkdown(
  markdown: string,
  webEditorUrl: string,
): { markdown: string; isClickable: boolean; target: MessageRoute | null } {
  const [link, image = '', url = ''] = linkedImage.exec(markdown) ?? [];
  if (!link) return { markdown, isClickable: false, target: null };
  const target = readEditorLink(url, webEditorUrl);
  return { markdown: target ? markdown.replace(link, image) : markdown, isClickable: true, target };
}
