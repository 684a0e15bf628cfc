import { findExample, findKnownExample } from '@editor/storage/exampleLibrary';
import { tellExampleFailure } from '@editor/storage/newProjectSources';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** Offers to start a game with one of the examples. Whoever followed a link to one that isn't there is told so. */
export async function openTemplate(frame: Frame, slug: string): Promise<void> {
  const { store } = frame;
  let example = findKnownExample(slug);
  if (!example) {
    store.update({ loader: { message: msg('Loading the example...') } });
    example = await findExample(slug);
    store.update({ loader: null });
  }
  if (example) openDialog(frame, { name: 'new project', example });
  else tellExampleFailure(new Error(`Unable to find the example with slug "${slug}"`));
}
