/** Tools that the AI service runs itself. They are in the tables so that the chat can show their calls. */

import { isRecord } from '@core/tables/isRecord';
import { findKnownExample } from '@editor/storage/exampleLibrary';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { ProjectlessEditorFunction } from './EditorFunction';
import { failure } from './results';

type GetText = (args: Record<string, unknown>) => MessageDescriptor;

/**
 * A call that is launched here after all resolves to a failure with the message instead of
 * throwing. `args` reach the rendering unchecked, so anything that isn't a record becomes `{}`,
 * and each `getText` must expect missing fields or fields of another type.
 */
const handledByService = (message: string, getText?: GetText): ProjectlessEditorFunction => ({
  description: 'Handled by the AI service.',
  inputSchema: { type: 'object' },
  modifiesProject: false,
  renderForEditor: getText && (({ args }) => ({ text: getText(isRecord(args) ? args : {}) })),
  launchFunction: async () => failure(message),
});

const serverSide = (action: string, getText?: GetText) =>
  handledByService(`Unable to ${action} - this is handled server-side.`, getText);

const asText = (value: unknown): string => (typeof value === 'string' ? value : '');

/**
 * Falls back when the title isn't a string or is blank. A title of 31 words keeps its first 30,
 * joined by single spaces, and gets "..." at the end.
 */
function getAgentTitle(shortTitle: unknown, fallback: MessageDescriptor): MessageDescriptor {
  const title = asText(shortTitle).trim();
  const words = title.split(/\s+/);
  if (!title) return fallback;
  return msg('{title}', { title: words.length > 30 ? `${words.slice(0, 30).join(' ')}...` : title });
}

/**
 * `run_edit_agent` sets `modifiesProject` after the spread: in the other order, the `false` from
 * `handledByService` would win, and its calls would no longer count as ones that change the
 * project and need approval.
 */
export const aiServiceTools = {
  create_or_update_plan: serverSide('create or update plan'),
  run_explorer_agent: serverSide('run project explorer agent', (args) =>
    getAgentTitle(args.short_title, msg('Exploring the game.')),
  ),
  run_edit_agent: {
    ...serverSide('run project edit agent', (args) =>
      getAgentTitle(args.short_title, msg('Editing the game.')),
    ),
    modifiesProject: true,
  },
  run_tests: serverSide('run gameplay tests', ({ new_test: test }) => {
    const newTestName = isRecord(test) && asText(test.name);
    return newTestName
      ? msg('Running the gameplay test {newTestName}.', { newTestName })
      : msg('Running gameplay tests.');
  }),
  search_object_asset_store: serverSide('search the asset store', () => msg('Searching the asset store.')),
  search_resource_store: serverSide('search the resource store', ({ resource_kind: kind }) => {
    if (kind === 'audio') return msg('Searching audio files in the resource store.');
    return kind === 'font'
      ? msg('Searching fonts in the resource store.')
      : msg('Searching the resource store.');
  }),
  report_fulfilment_problem: serverSide('report a fulfilment problem'),
};

/**
 * Its message is a whole sentence, so it skips the "Unable to" wording of `serverSide`.
 */
export const getGameStarterSummary = handledByService(
  'get_game_starter_summary is handled on the backend.',
  (args) => {
    const slug = asText(args.template_slug);
    if (!slug) return msg('Reviewing a starter game template.');
    // A slug that isn't a known example is made readable: "starting-space-shooter" loses its
    // prefix, then its dashes, and ends as "Space Shooter".
    const templateName =
      findKnownExample(slug)?.name ??
      slug
        .replace(/^starting-/, '')
        .replaceAll('-', ' ')
        .replace(/\b\w/g, (letter) => letter.toUpperCase());
    return msg('Reviewing the {templateName} starter template.', { templateName });
  },
);
