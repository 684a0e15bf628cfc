import { translate } from '../../binding/translation';
import type { EventsList } from '../../events/EventsList';
import { EventsScope } from '../../events/EventsScope';
import { JsCodeEvent } from '../../events/kinds/JsCodeEvent';
import { LinkEvent } from '../../events/kinds/LinkEvent';
import { walkEvents, walkProject } from '../../events/walkEvents';
import type { PlatformExtension } from '../../metadata/PlatformExtension';
import type { Project } from '../../project/Project';
import type { Json } from '../../serialization/json';
import { familyOf } from '../../tables/valueTypes';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import type { ExportCache } from '../ExportCache';

/** What exports ask about a sheet, whatever includes it. */
export interface SheetContent {
  /** The names of the sheets that it links. */
  readonly links: ReadonlySet<string>;
  /** What parameters name as a resource. */
  readonly resources: ReadonlySet<string>;
  /** The texts between quotes, in code and in parameters: some can name a resource. */
  readonly quotedTexts: ReadonlySet<string>;
  /** Written by hand; without what is disabled, which doesn't run. */
  readonly code: readonly string[];
  /** All words in it. */
  readonly words: ReadonlySet<string>;
}

export const readSheet = (project: Project, events: EventsList, cache: ExportCache): SheetContent =>
  cache.reuse(events, 'content', [cache.versionOf(events), getDeclarations(cache)], () =>
    read(project, events),
  );

function read(project: Project, events: EventsList): SheetContent {
  const links = new Set<string>();
  const resources = new Set<string>();
  const quotedTexts = new Set<string>();
  const code: string[] = [];
  const addQuotedTexts = (text: string) => {
    // Each quote is tried, since the one in "it's" opens no text.
    for (const [, , quoted = ''] of text.matchAll(/(["'`])(?=((?:(?!\1)[^\\\n])+)\1)/g))
      quotedTexts.add(quoted);
  };
  // The types of parameters are the same in any scope.
  walkEvents(events, new EventsScope({ project }), {
    event(event) {
      if (event instanceof LinkEvent) links.add(event.target);
      if (!(event instanceof JsCodeEvent) || event.disabled) return;
      code.push(event.inlineCode);
      addQuotedTexts(event.inlineCode);
    },
    parameter(text, { type }) {
      const family = familyOf(type);
      if (family === 'resource' && text !== '') resources.add(text);
      if (family === 'string') addQuotedTexts(text);
      return text;
    },
  });
  const texts = new Set<string>();
  addTexts(events.save(), texts);
  // Most texts are in many events. All at once, since there are thousands.
  const words = new Set([...texts].join('\n').match(/[\p{L}\p{N}_]+/gu));
  return { links, resources, quotedTexts, code, words };
}

function addTexts(data: Json | undefined, texts: Set<string>): void {
  if (typeof data === 'string') texts.add(data);
  else if (typeof data === 'object' && data !== null)
    for (const item of Object.values(data)) addTexts(item, texts);
}

/** All sheets of a project, those of its extensions included. */
export function readAllSheets(
  project: Project,
  cache: ExportCache,
): { content: SheetContent; scope: EventsScope }[] {
  const sheets: { content: SheetContent; scope: EventsScope }[] = [];
  walkProject(project, {
    sheet(events, scope) {
      sheets.push({ content: readSheet(project, events, cache), scope });
      return false;
    },
  });
  return sheets;
}

/** A sheet, and those that it includes, transitively. */
export function findIncludedSheets(
  project: Project,
  events: EventsList,
  cache: ExportCache,
): ReadonlySet<EventsList> {
  const sheets = new Set([events]);
  // Sheets added during the iteration are visited too.
  for (const sheet of sheets)
    for (const name of readSheet(project, sheet, cache).links) {
      const linked = LinkEvent.findSheet(project, name);
      if (linked) sheets.add(linked);
    }
  return sheets;
}

/**
 * Stands for all conditions, actions and expressions that extensions declare. Those of the project are declared again after
 * each change to its extensions, mostly with the same content.
 */
export function getDeclarations(cache: ExportCache): object {
  const platform = JsPlatform.get();
  // In the language of the page, which the comments in the code are written in.
  const language = translate('Change <value>: _OPERATOR_ _OPERAND_');
  return cache.reuse(platform, 'declarations', [platform.index, language], () => {
    const { extensions } = platform;
    const described = extensions.map((each) => (each.isOfProject ? describeInstructions(each) : each));
    return cache.reuse(platform, 'content of declarations', [language, ...described], () => ({}));
  });
}

const describeInstructions = (extension: PlatformExtension): string =>
  JSON.stringify(
    [extension, ...extension.objects.values(), ...extension.behaviors.values()].map(
      ({ name, actions, conditions, expressions, strExpressions }) =>
        [actions, conditions, expressions, strExpressions].map(({ items }) => [name, ...items]),
    ),
    // An address is only given to those that callers ask about.
    (key, value) => (key === 'address' ? undefined : value),
  );
