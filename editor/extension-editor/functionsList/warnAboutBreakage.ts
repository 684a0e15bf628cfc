/*
 * Wraps a change to an extension and reports the events and objects that it breaks. The watch has
 * to start before the change and be read after it, and the caller gets the change's own result
 * without waiting for the alert.
 */
import type { EventsFunctionsExtension } from '@core/library';
import { watchForBreakage } from '@editor/extensions/edits/watchForBreakage';
import { toBulletList } from '@editor/project/lists/pasteNamedItems';
import { msg, t } from '@foundation/i18n';
import type { FunctionsListContext } from './FunctionsListItem';

const maxListedPlaces = 10;

function describe(heading: string, places: string[]): string {
  if (places.length === 0) return '';
  // With 13 places, the first 10 are listed and then "and 3 more".
  const more = places.length - maxListedPlaces;
  const listed = more > 0 ? [...places.slice(0, maxListedPlaces), t('and {0} more', { 0: more })] : places;
  return heading + toBulletList(listed);
}

/** Runs a deletion or a move, then tells the user what no longer works because of it, if anything. */
export function warnAboutBreakage<Result>(
  { editor, dialogs }: Pick<FunctionsListContext, 'editor' | 'dialogs'>,
  change: () => Result,
  destination?: EventsFunctionsExtension,
): Result {
  // Pending edits are committed first, so that the watch starts from an up-to-date state.
  editor.reloader.commitEdits();
  const getBreakage = watchForBreakage(editor.project, [
    editor.extension,
    ...(destination ? [destination] : []),
  ]);
  const result = change();
  const { events, objects } = getBreakage();
  const details =
    describe(t('These events use something that they no longer find:'), events) +
    describe(t('These objects use a behavior or a type that is gone:'), objects);
  // Both descriptions are empty when nothing broke, and then no alert appears.
  if (details)
    void dialogs.showAlert({
      title: msg('Parts of the game need fixing'),
      message: msg('{0}They will not work until you update them.', { 0: details }),
    });
  return result;
}
