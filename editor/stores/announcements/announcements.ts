import { type Announcement, releaseApi } from '@editor/services/release';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';

/** What the maker of the editor has to say to everybody. Null until it is loaded. */
export const announcementsStore = new Store<{ announcements: Announcement[] | null; error: unknown }>({
  announcements: null,
  error: null,
});

let isLoading = false;

/** Never rejects: the store has the error. */
export async function loadAnnouncements(): Promise<void> {
  if (isLoading || !hasService('release')) return;
  isLoading = true;
  announcementsStore.update({ error: null });
  try {
    announcementsStore.update({ announcements: await releaseApi('GET /announcement') });
  } catch (error) {
    console.error('Unable to load the announcements from the api:', error);
    announcementsStore.update({ error });
  } finally {
    isLoading = false;
  }
}

export interface MessageRoute {
  route: string;
  routeArguments: Record<string, string>;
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
  const isInEditor = webEditorUrl !== '' && url.startsWith(webEditorUrl) && URL.canParse(url);
  const { 'initial-dialog': route, ...routeArguments } = isInEditor
    ? Object.fromEntries(new URL(url).searchParams)
    : {};
  if (!route) return { markdown, isClickable: true, target: null };
  return { markdown: markdown.replace(link, image), isClickable: true, target: { route, routeArguments } };
}
