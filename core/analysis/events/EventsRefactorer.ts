import type { BaseEvent } from '../../events/BaseEvent';
import type { EventsList } from '../../events/EventsList';
import type { Instruction } from '../../events/Instruction';
import type { InstructionsList } from '../../events/InstructionsList';
import {
  fillSentence,
  type GetShownText,
  type ShownTexts,
} from '../../expressions/instructions/InstructionSentenceFormatter';
import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { Platform } from '../../metadata/Platform';
import type { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import { makeSearchPattern, makeTextFinder } from '../../tables/textSearch';
import { EventsSearchResult, VectorEventsSearchResult } from './EventsSearchResult';

/** Search and replace in events. */
export class EventsRefactorer {
  /**
   * The events that contain a string: in the parameters of their instructions, or instead in the sentences that these
   * make, both as they are stored and as the editor shows them; in what users typed into the event itself; in the
   * types of instructions.
   */
  static searchInEvents(
    platform: Platform,
    events: EventsList,
    searched: string,
    matchCase: boolean,
    inConditions: boolean,
    inActions: boolean,
    inEventStrings: boolean,
    inEventSentences: boolean,
    inInstructionNames: boolean,
    getShownText?: GetShownText,
  ): VectorEventsSearchResult {
    const holds = makeTextFinder(searched, matchCase);
    const sentencesOf = makeSentenceReader(platform, getShownText);
    return findEvents(searched === '' ? [] : events.events, (event) => {
      for (const { instruction, isCondition } of instructionsOf(event, inConditions, inActions)) {
        if (inInstructionNames && holds(instruction.type)) return true;
        const texts = inEventSentences ? sentencesOf(instruction, isCondition) : instruction.parameters;
        if (texts.some(holds)) return true;
      }
      let isInTexts = false;
      if (inEventStrings)
        event.rewriteTexts((text) => {
          isInTexts ||= holds(text);
          return text;
        });
      return isInTexts;
    });
  }

  /** Returns the events that have changed. */
  static replaceStringInEvents(
    _globalObjects: ObjectsContainer,
    _objects: ObjectsContainer,
    events: EventsList,
    searched: string,
    replacement: string,
    matchCase: boolean,
    inConditions: boolean,
    inActions: boolean,
    inEventStrings: boolean,
  ): VectorEventsSearchResult {
    const pattern = makeSearchPattern(searched, matchCase, true);
    return findEvents(searched === '' ? [] : events.events, (event) => {
      let hasChanged = false;
      const replace = (text: string) => {
        const changed = text.replace(pattern, () => replacement);
        hasChanged ||= changed !== text;
        return changed;
      };
      for (const { instruction } of instructionsOf(event, inConditions, inActions))
        instruction.parameters.forEach((text, index) => {
          instruction.parameters[index] = replace(text);
        });
      if (inEventStrings) event.rewriteTexts(replace);
      return hasChanged;
    });
  }
}

/**
 * Returns the sentences of an instruction: with its values as they are stored, and as the editor shows them. What
 * depends on its type is found once, because thousands of instructions share a few types.
 */
function makeSentenceReader(platform: Platform, getShownText: GetShownText = () => undefined) {
  const templates = new Map<InstructionMetadata, { sentence: string; shownTexts: ShownTexts | undefined }>();
  return (instruction: Instruction, isCondition: boolean): string[] => {
    const metadata = MetadataProvider.getInstructionMetadata(platform, instruction.type, isCondition);
    if (MetadataProvider.isBadInstructionMetadata(metadata)) return [instruction.type];
    let template = templates.get(metadata);
    if (!template) {
      const shownTexts = metadata.parameters.parameters.map(getShownText);
      template = {
        sentence: metadata.getSentence(),
        shownTexts: shownTexts.some(Boolean) ? shownTexts : undefined,
      };
      templates.set(metadata, template);
    }
    const { sentence, shownTexts } = template;
    const stored = fillSentence(sentence, instruction);
    return shownTexts ? [stored, fillSentence(sentence, instruction, shownTexts)] : [stored];
  };
}

/** Pre-order: each event before its sub-events. */
function findEvents(
  events: readonly BaseEvent[],
  isWanted: (event: BaseEvent) => boolean,
): VectorEventsSearchResult {
  const results = new VectorEventsSearchResult();
  const visit = (event: BaseEvent, position: number) => {
    if (isWanted(event)) results.push_back(new EventsSearchResult(event, position));
    event.subEvents.events.forEach(visit);
  };
  events.forEach(visit);
  return results;
}

interface FoundInstruction {
  readonly instruction: Instruction;
  readonly isCondition: boolean;
}

/** The instructions of an event, and those inside them. */
function* instructionsOf(
  { whileConditions, conditions, actions }: BaseEvent,
  withConditions: boolean,
  withActions: boolean,
): Generator<FoundInstruction> {
  if (withConditions) {
    yield* allIn(whileConditions, true);
    yield* allIn(conditions, true);
  }
  if (withActions) yield* allIn(actions, false);
}

function* allIn(list: InstructionsList | undefined, isCondition: boolean): Generator<FoundInstruction> {
  for (const instruction of list?.instructions ?? []) {
    yield { instruction, isCondition };
    yield* allIn(instruction.subInstructions, isCondition);
  }
}
