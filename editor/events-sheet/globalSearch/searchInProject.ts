/*
 * Finds a text in the events of a project and returns the matches grouped by sheet, where a sheet
 * is a layout, external events or a function of an extension. The sheets are listed first, each is
 * searched by the core library, and each found event gets the texts for its row in the results.
 * Groups keep references to the live events and lists, not positions. That is what lets
 * locateMatches and followSheets match old results to the project as it is after edits.
 */
import type {
  BaseEvent,
  EventsFunctionsContainer,
  EventsList,
  GetShownText,
  InstructionsList,
  Project,
} from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { makeTextFinder } from '@core/tables/textSearch';
import { findSuccessor } from '@editor/project/edits/edit';
import { getInstructionSentenceText } from '@editor/project/events/getInstructionSentenceText';
import { getExtensions, isExtensionFromStore } from '@editor/project/extensions';
import { mapFor, mapVector } from '@editor/project/mapFor';
import type { EventsSearchFilters } from '@editor/workbench/EditorContainer';
import type { EventsLocation } from '@editor/workbench/useNavigation';
import { t } from '@foundation/i18n';
import { getEventPath, locateEvents } from '../internal/model/eventContexts';

/**
 * The sentence filter is handed to the core search like the inherited ones, whereas
 * includeStoreExtensions only decides which sheets are listed.
 */
export interface GlobalSearchFilterParams extends EventsSearchFilters {
  searchInEventSentences: boolean;
  includeStoreExtensions: boolean;
}

export const defaultSearchFilterParams: GlobalSearchFilterParams = {
  matchCase: false,
  searchInConditions: true,
  searchInActions: true,
  searchInEventStrings: true,
  searchInEventSentences: true,
  searchInInstructionNames: false,
  includeStoreExtensions: false,
};

export interface GlobalSearchInputs {
  searchText: string;
  searchFilterParams: GlobalSearchFilterParams;
}

export interface GlobalSearchMatch {
  event: BaseEvent;
  /**
   * A row shows either otherText alone or, when that is empty, the conditions and actions side by
   * side.
   */
  context: { conditionText: string; actionText: string; otherText: string };
}

/** A sheet with at least one match. */
export interface GlobalSearchGroup {
  /**
   * Made from the names at the time of the search and kept by followSheets, so it still identifies
   * the group after a rename.
   */
  id: string;
  label: string;
  location: EventsLocation;
  /**
   * The list object itself is the identity of the sheet: followSheets looks it up to recognize a
   * sheet whose name has changed.
   */
  events: EventsList;
  matches: GlobalSearchMatch[];
}

/** The path of each found event that is still there. Results stay on the screen while users edit what they have found. */
export function locateMatches({ events, matches }: GlobalSearchGroup): Map<BaseEvent, number[]> {
  // An edit or an undo can put another object in the place of a found event. The keys are the
  // events to look for now and the values the ones found by the search, so the result can be read
  // with the event of a match.
  const found = new Map(matches.map(({ event }) => [findSuccessor(event), event]));
  return new Map(
    locateEvents(events, found.keys()).map((context) => [found.get(context.event)!, getEventPath(context)]),
  );
}

/**
 * Returns undefined for events that are described by their conditions and actions. An empty
 * comment gives an empty string, which is a different answer, so callers must compare with
 * undefined.
 */
function getOtherText(event: BaseEvent): string | undefined {
  // Trims the text before putting it in the label. A group named only with spaces is shown as
  // "Group", without a colon and nothing after it.
  const labelled = (text: string, withText: (text: string) => string, empty: string) =>
    text.trim() ? withText(text.trim()) : empty;
  switch (event.getType()) {
    case eventTypes.comment:
      return vn.asCommentEvent(event).getComment().trim();
    case eventTypes.group:
      return labelled(vn.asGroupEvent(event).getName(), (name) => t('Group: {name}', { name }), t('Group'));
    case eventTypes.jsCode:
      return labelled(
        vn.asJsCodeEvent(event).getInlineCode(),
        (code) => t('JavaScript: {code}', { code }),
        t('JavaScript event'),
      );
    case eventTypes.link:
      return labelled(
        vn.asLinkEvent(event).getTarget(),
        (target) => t('Link to: {target}', { target }),
        t('Link event'),
      );
    default:
      // Event types without a case above are told apart by whether they have conditions; those
      // that don't are shown by their type.
      return 'getConditions' in event ? undefined : t('Event type: {type}', { type: event.getType() });
  }
}

/**
 * Used only when an event has no sentence to show for its conditions or actions. The default
 * covers, for example, a standard event with both lists empty.
 */
function describeLoop(event: BaseEvent): string {
  switch (event.getType()) {
    case eventTypes.repeat:
      return t('Repeat {count} times', {
        count: vn.asRepeatEvent(event).getRepeatExpression().getPlainString(),
      });
    case eventTypes.forEach:
      return t('For each: {name}', { name: vn.asForEachEvent(event).getObjectToPick() });
    case eventTypes.forEachChildVariable:
      return t('For each: {name}', { name: vn.asForEachChildVariableEvent(event).getIterableVariableName() });
    case eventTypes.while:
      return t('While these conditions are true:');
    default:
      return t('Empty event');
  }
}

function getEventSearchRowTexts(
  event: BaseEvent,
  searchText: string,
  matchCase: boolean,
  getShownText?: GetShownText,
): GlobalSearchMatch['context'] {
  // Must come first: the code below calls getConditions and getActions, which the events described
  // here need not have.
  const otherText = getOtherText(event);
  if (otherText !== undefined) return { conditionText: '', actionText: '', otherText };
  const isFoundIn = makeTextFinder(searchText, matchCase);
  function findSentence(
    list: InstructionsList,
    getMetadata: 'getConditionMetadata' | 'getActionMetadata',
  ): string {
    // Keeps the stored form of the first sentence for when nothing matches. An event found by its
    // action thus still shows its first condition beside it. An empty list gives an empty string.
    let first: string | undefined;
    for (const instruction of list.instructions) {
      const metadata = vn.MetadataProvider[getMetadata](vn.JsPlatform.get(), instruction.getType());
      // The sentence with the values as they are stored, then as the sheet shows them.
      for (const getText of [undefined, getShownText]) {
        const sentence = getInstructionSentenceText(instruction, metadata, getText);
        if (isFoundIn(sentence)) return sentence;
        first ??= sentence;
      }
    }
    return first ?? '';
  }
  // The cast holds because getOtherText gave undefined, which it does only for events that have
  // getConditions.
  const lists = event as BaseEvent & Record<'getConditions' | 'getActions', () => InstructionsList>;
  const conditionText = findSentence(lists.getConditions(), 'getConditionMetadata');
  const actionText = findSentence(lists.getActions(), 'getActionMetadata');
  // A loop may have been found by what it says itself.
  return { conditionText, actionText, otherText: conditionText || actionText ? '' : describeLoop(event) };
}

function searchInEvents(
  events: EventsList,
  { searchText, searchFilterParams: filters }: GlobalSearchInputs,
  getShownText?: GetShownText,
): GlobalSearchMatch[] {
  // A blank query ends here without calling the core search. Any other query is passed on with its
  // spaces, as these may be part of what is looked for.
  if (!searchText.trim()) return [];
  // The filters are passed by position and are all booleans, so the type checker won't notice two
  // that are swapped.
  const results = vn.EventsRefactorer.searchInEvents(
    vn.JsPlatform.get(),
    events,
    searchText,
    filters.matchCase,
    filters.searchInConditions,
    filters.searchInActions,
    filters.searchInEventStrings,
    filters.searchInEventSentences,
    filters.searchInInstructionNames,
    getShownText,
  );
  // The set leaves one entry per event, so an event with several results becomes a single row. The
  // events must be read out before the vector is deleted.
  const found = new Set(mapVector(results, (result) => result.getEvent()));
  results.delete();
  return locateEvents(events, found).map(({ event }) => ({
    event,
    context: getEventSearchRowTexts(event, searchText, filters.matchCase, getShownText),
  }));
}

type Sheet = Omit<GlobalSearchGroup, 'matches'>;

/**
 * The order here is the order of the results: layouts, external events, then extensions. Neither
 * the search nor the filter after it sorts again.
 */
function listSheets(project: Project, includeStoreExtensions: boolean): Sheet[] {
  const named = (
    locationType: 'layout' | 'external-events',
    item: { getName(): string; getEvents(): EventsList },
  ): Sheet => {
    const name = item.getName();
    // The type in front of the name keeps a layout and external events with the same name apart.
    return {
      id: `${locationType}:${name}`,
      label: name,
      location: { locationType, name },
      events: item.getEvents(),
    };
  };
  const ofExtensions = getExtensions(project)
    .filter((extension) => includeStoreExtensions || !isExtensionFromStore(extension))
    .flatMap((extension) => {
      const name = extension.getName();
      // Free functions leave both names empty. In the id the empty parts stay, so a behavior and
      // an object with the same name differ; the label drops them. Collect of the behavior Greedy
      // in Own gets "extension:Own:Greedy::Collect" and "My own / Greedy / Collect".
      const ofFunctions = (
        functions: EventsFunctionsContainer,
        { behaviorName = '', objectName = '' } = {},
      ) =>
        mapFor(0, functions.getEventsFunctionsCount(), (index): Sheet => {
          const eventsFunction = functions.getEventsFunctionAt(index);
          const functionName = eventsFunction.getName();
          return {
            id: ['extension', name, behaviorName, objectName, functionName].join(':'),
            label: [extension.getFullName() || name, behaviorName, objectName, functionName]
              .filter(Boolean)
              .join(' / '),
            location: { locationType: 'extension', name, functionName, behaviorName, objectName },
            events: eventsFunction.getEvents(),
          };
        });
      // Each call returns an array of sheets, one per function, so the arrays are flattened into a
      // single list for the extension.
      return [
        ofFunctions(extension.getEventsFunctions()),
        ...mapVector(extension.getEventsBasedBehaviors(), (behavior) =>
          ofFunctions(behavior.getEventsFunctions(), { behaviorName: behavior.getName() }),
        ),
        ...mapVector(extension.getEventsBasedObjects(), (object) =>
          ofFunctions(object.getEventsFunctions(), { objectName: object.getName() }),
        ),
      ].flat();
    });
  return [
    ...mapFor(0, project.getLayoutsCount(), (index) => named('layout', project.getLayoutAt(index))),
    ...mapFor(0, project.getExternalEventsCount(), (index) =>
      named('external-events', project.getExternalEventsAt(index)),
    ),
    ...ofExtensions,
  ];
}

/**
 * Sheets without a match are dropped, so a group is never empty when it is made. The count text in
 * the results relies on this.
 */
export const searchInProjectEvents = (
  project: Project,
  inputs: GlobalSearchInputs,
  getShownText?: GetShownText,
): GlobalSearchGroup[] =>
  listSheets(project, inputs.searchFilterParams.includeStoreExtensions)
    .map((sheet) => ({ ...sheet, matches: searchInEvents(sheet.events, inputs, getShownText) }))
    .filter(({ matches }) => matches.length > 0);

/** The groups whose sheets are still there, with the names that these have now. */
export function followSheets(project: Project, groups: readonly GlobalSearchGroup[]): GlobalSearchGroup[] {
  // Lists store extensions whatever the filters were; otherwise groups found with that filter on
  // would vanish here. The lookup is by object, so it depends on getEvents returning the same list
  // object for a sheet each time.
  const sheets = new Map(listSheets(project, true).map((sheet) => [sheet.events, sheet]));
  return groups.flatMap((group) => {
    const sheet = sheets.get(group.events);
    // Only the names are refreshed. The matches are passed on as they are, even if an edited event
    // no longer contains the text.
    return sheet ? { ...group, label: sheet.label, location: sheet.location } : [];
  });
}
