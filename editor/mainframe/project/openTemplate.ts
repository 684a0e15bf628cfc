import { findExample } from '@editor/storage/exampleLibrary';
import type { Frame } from '../state/Frame';

/** Offers to start a game with one of the examples. */
export async function openTemplate({ store }: Frame, slug: string): Promise<void> {
  const example = await findExample(slug);
  if (example) store.update({ openedDialog: { name: 'new project', example } });
  else console.error(`There is no template called "${slug}".`);
}
