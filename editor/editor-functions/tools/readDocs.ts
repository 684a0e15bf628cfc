/** The documentation tools. They answer from the loaded metadata and the runtime's typings, which can't be stale. */
import type { PlatformExtension } from '@core/library';
import { readRuntimeTypings } from '@editor/preview/readRuntimeTypings';
import { inEnglish } from '@editor/project/events/inEnglish';
import { msg } from '@foundation/i18n';
import { findClosestName } from '@foundation/text/findClosestName';
import * as z from 'zod';
import { type DocEntry, getDocumentedExtensions, listDocEntries } from '../docs/docEntries';
import { readJavaScriptReference } from '../docs/javaScriptReference';
import { searchDocEntries } from '../docs/searchDocEntries';
import { defineProjectlessTool } from '../model/defineTool';
import { failure } from '../model/results';

/** After this many characters, further extensions or declarations are left for another call. */
const maxAnswerLength = 40_000;

/**
 * "a, b;a" gives ["a", "b"]: duplicates go and the first order stays. Dropping empty pieces makes
 * undefined, blank or comma-only text an empty list, which callers take as a request for the
 * overview.
 */
const splitNames = (text = '') => [...new Set(text.split(/[\s,;]+/).filter(Boolean))];

function listExtensions(): string {
  const lines = getDocumentedExtensions().map((extension) => {
    // Types registered under an empty name are left out, as they would show as gaps between
    // commas.
    const types = [...extension.objects.keys(), ...extension.behaviors.keys()].filter(Boolean);
    const summary = extension.getShortDescription() || extension.getDescription();
    return `- ${extension.name}: ${summary}${types.length > 0 ? ` Types: ${types.join(', ')}.` : ''}`;
  });
  return ['# Extensions', ...lines].join('\n');
}

/**
 * With `type`, keeps just the entries whose owner has that name, under the same extension heading.
 */
function formatExtension(extension: PlatformExtension, type?: string): string {
  const entries = listDocEntries(extension).filter(({ owner }) => !type || owner.name === type);
  // The entry that describes an owner itself gets an extra line break, so a blank line separates
  // each owner from what comes before, and its members follow directly.
  return [
    `# ${extension.name}: ${extension.getFullName()}`,
    extension.getDescription(),
    ...entries.map((entry) => (entry.metadata === entry.owner ? '\n' : '') + entry.format()),
  ].join('\n');
}

/** `name` is that of an extension, or the type of an object or behavior. */
function findDocs(name: string): (() => string) | undefined {
  const extensions = getDocumentedExtensions();
  // Extension names match in any case and are tried before types, which must match exactly. A name
  // that is both gives the whole extension.
  const named = extensions.find((extension) => extension.name.toLowerCase() === name.toLowerCase());
  if (named) return () => formatExtension(named);
  const declaring = extensions.find(({ objects, behaviors }) => objects.has(name) || behaviors.has(name));
  // Returns a function, so that checking whether a name exists doesn't cost formatting its docs.
  return declaring && (() => formatExtension(declaring, name));
}

function readDocs(names: string[]) {
  // One unknown name fails the whole call before any docs are gathered.
  const unknown = names.find((name) => !findDocs(name));
  if (unknown !== undefined) {
    const known = getDocumentedExtensions().map(({ name }) => name);
    // The second attempt helps when the prefix was forgotten: "Keyboard" is compared as
    // "BuiltinKeyboard".
    const closest = findClosestName(unknown, known) ?? findClosestName(`Builtin${unknown}`, known);
    const hint = closest ? ` Did you mean "${closest}"?` : '';
    return failure(`There is no extension "${unknown}".${hint} The extensions are: ${known.join(', ')}.`);
  }
  let docs = names.length === 0 ? listExtensions() : '';
  const unread: string[] = [];
  for (const name of names) {
    // The `!` holds because each name was looked up above.
    const text = findDocs(name)!();
    // The first text is taken however long it is, so calling again always gets further. Later ones
    // are judged one by one: with lengths of 30,000, 15,000 and 5,000, the second is left unread
    // and the third still fits.
    if (docs && docs.length + text.length > maxAnswerLength) unread.push(name);
    else docs += docs ? `\n\n${text}` : text;
  }
  const message = `Too long for one answer: call again for ${unread.join(', ')}.`;
  return { success: true, docs, ...(unread.length > 0 && { message }) };
}

export const readFullDocs = defineProjectlessTool({
  description:
    "Lists all that extensions declare, built-in ones and the project's own: object types, behaviors, effects, and the conditions, actions and expressions as EventScript writes them. Without `extension_names`, lists the extensions.",
  args: {
    extension_names: z
      .string()
      .optional()
      .describe(
        'Separated by commas, such as "BuiltinKeyboard, PlatformBehavior". A type of object or behavior works too.',
      ),
  },
  returns: '{ docs: string }',
  modifiesProject: false,
  renderForEditor: ({ args: { extension_names } }) => ({
    text: extension_names
      ? msg('Read docs for {extension_names}.', { extension_names })
      : msg('List the extensions.'),
  }),
  async launchFunction({ args, ensureExtensionsUpToDate }) {
    // Must finish before the docs are read, since they come from the extensions as they are at
    // that moment.
    await ensureExtensionsUpToDate();
    // The docs are built inside the callback, so that the text they fetch is in English whatever
    // the language of the editor.
    return inEnglish(() => readDocs(splitNames(args.extension_names)));
  },
});

/** Whoever adds a behavior is told its properties then. */
const formatFound = (entry: DocEntry): string =>
  entry.kind === 'behavior' ? entry.format().replace(/ Properties: .*/, '') : entry.format();

export const searchDocs = defineProjectlessTool({
  description:
    'Finds conditions, actions, expressions, object types, behaviors and effects by keywords, with their exact names and parameters. Search before writing an instruction that you have not seen yet.',
  args: {
    query: z
      .string()
      .min(1)
      .max(500)
      .describe('A few English words about one thing, such as "play sound" or "distance between objects".'),
    kind: z.enum(['condition', 'action', 'expression', 'object', 'behavior', 'effect']).optional(),
    limit: z.int().min(1).max(50).default(8),
  },
  returns: '{ docs: string }',
  modifiesProject: false,
  renderForEditor: () => ({ text: msg('Search Varnoth documentation.') }),
  async launchFunction({ args: { query, kind, limit }, ensureExtensionsUpToDate }) {
    await ensureExtensionsUpToDate();
    // The kind is filtered before the cut, so `limit` counts only results of the wanted kind. The
    // extension name is added to each line so that it can be looked up with `read_full_docs`.
    const lines = inEnglish(() =>
      searchDocEntries(query, (entry) => !kind || entry.kind === kind)
        .slice(0, limit)
        .map((entry) => `${formatFound(entry)} [${entry.extension.name}]`),
    );
    const nothing = 'Nothing matches. Try other English words, or list the extensions with `read_full_docs`.';
    return { success: true, docs: lines.join('\n') || nothing };
  },
});

export const readJavaScriptReferenceTool = defineProjectlessTool({
  description:
    'Returns the TypeScript declarations of the game runtime (`vnrt`), for the code of `js` events. Without `names`, lists what is declared.',
  args: {
    names: z
      .string()
      .optional()
      .describe(
        'Separated by commas: declarations or their members, such as "RuntimeScene, RuntimeObject.setPosition".',
      ),
  },
  returns: '{ reference: string }',
  modifiesProject: false,
  renderForEditor: ({ args: { names } }) => ({
    text: names
      ? msg('Read the JavaScript reference of {names}.', { names })
      : msg('Read the JavaScript reference.'),
  }),
  async launchFunction({ args }) {
    // A failed read is logged and leaves `typings` undefined, so the caller gets an ordinary
    // failure below instead of a rejected promise.
    const typings = await readRuntimeTypings().catch((error: unknown) => {
      console.error('[read_javascript_reference] Unable to read the typings:', error);
    });
    if (!typings)
      return failure(
        'Unable to read the JavaScript reference - continue with your existing Kelvaro knowledge.',
      );
    // Takes at most 100 names, counted after duplicates are removed. An empty list gives the list
    // of declarations.
    const reference = readJavaScriptReference(typings, splitNames(args.names).slice(0, 100));
    const message = 'Too long for one answer: ask for fewer names.';
    // Unlike `readDocs`, which leaves out whole extensions, this cuts at a character count and may
    // end in the middle of a declaration; the message then asks for fewer names.
    return {
      success: true,
      reference: reference.slice(0, maxAnswerLength),
      ...(reference.length > maxAnswerLength && { message }),
    };
  },
});
