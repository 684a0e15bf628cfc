import { findExample, findKnownExample } from '@editor/storage/exampleLibrary';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';

/** Offers to start a game with one of the examples. */
export async function openTemplate({ store }: Frame, slug: string): Promise<void> {
  let example = findKnownExample(slug);
  if (!example) {
    store.update({ loader: { message: msg('Loading the example...') } });
    example = await findExample(slug);
    store.update({ loader: null });
  }
  if (example) store.update({ openedDialog: { name: 'new project', example } });
  else console.error(`There is no template called "${slug}".`);
}
