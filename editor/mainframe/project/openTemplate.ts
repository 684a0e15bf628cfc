import { getBundledExampleShortHeader } from '@editor/storage/bundledTemplates';
import type { Frame } from '../state/Frame';

/** Offers to start a game with one of the templates that come with the editor. */
export function openTemplate({ store }: Frame, slug: string): void {
  const example = getBundledExampleShortHeader(slug);
  if (example) store.update({ openedDialog: { name: 'new project', example } });
  else console.error(`There is no template called "${slug}".`);
}
