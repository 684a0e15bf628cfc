import { findExample, findKnownExample } from '@editor/storage/exampleLibrary';
import { tellExampleFailure } from '@editor/storage/newProjectSources';
import { untilAborted } from '@foundation/async/untilAborted';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** Offers to start a game with one of the examples. Whoever followed a link to one that isn't there is told so. */
export async function openTemplate(frame: Frame, slug: string): Promise<void> {
  const { store } = frame;
  let example = findKnownExample(slug);
  if (!example) {
    const cancellation = new AbortController();
    const { signal } = cancellation;
    store.update({
      loader: { message: msg('Loading the example...'), onCancel: () => cancellation.abort() },
    });
    example = await untilAborted(findExample(slug), signal).catch((error) =>
      signal.aborted ? null : Promise.reject(error),
    );
    store.update({ loader: null });
    if (signal.aborted) return;
  }
  if (example) openDialog(frame, { name: 'new project', example });
  else tellExampleFailure(new Error(`Unable to find the example with slug "${slug}"`));
}
