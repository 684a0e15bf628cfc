import type { ValuePlace } from '../expressions/names';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { Project } from '../project/Project';
import type { EventsPlace } from '../scopes/EventsPlace';
import { JsPlatform } from '../vocabulary/JsPlatform';
import type { BaseEvent } from './BaseEvent';
import type { EventsList } from './EventsList';
import { EventsScope } from './EventsScope';
import type { EventsFunctionsContainer } from './extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from './extensions/EventsFunctionsExtension';
import type { Instruction } from './Instruction';
import type { InstructionsList } from './InstructionsList';

/** A parameter's text in an event, with its metadata and scope. */
export interface ParameterPlace extends ValuePlace {
  readonly event: BaseEvent;
  /** None for the parameters of the event itself. */
  readonly instruction?: Instruction;
  readonly isCondition: boolean;
}

/** The callbacks of a walk over events. All are optional. */
export interface EventsVisitor {
  /** For each sheet, before its events. Return false to skip them. */
  sheet?(events: EventsList, scope: EventsScope): unknown;
  /** For each event, before its content. Return false to skip that. */
  event?(event: BaseEvent, scope: EventsScope): unknown;
  /** For each instruction, before those inside it. */
  instruction?(instruction: Instruction, isCondition: boolean, scope: EventsScope, event: BaseEvent): void;
  /** Returns the new text, or the same one to leave it unchanged. */
  parameter?(text: string, at: ParameterPlace, scope: EventsScope): string;
}

/** Walks over a sheet from top to bottom, and into all that is in its events. */
export function walkEvents(events: EventsList, scope: EventsScope, visitor: EventsVisitor): void {
  if (visitor.sheet?.(events, scope) === false) return;
  for (const event of events.events) walkEvent(event, scope, visitor);
}

function walkEvent(event: BaseEvent, outer: EventsScope, visitor: EventsVisitor): void {
  const scope = outer.within(event);
  if (visitor.event?.(event, scope) === false) return;
  if (visitor.parameter) visitOwnParameters(event, scope, visitor);
  if (visitor.instruction || visitor.parameter) {
    if (event.whileConditions) walkInstructions(event.whileConditions, true, event, scope, visitor);
    if (event.conditions) walkInstructions(event.conditions, true, event, scope, visitor);
    if (event.actions) walkInstructions(event.actions, false, event, scope, visitor);
  }
  for (const subEvent of event.subEvents.events) walkEvent(subEvent, scope, visitor);
}

function walkInstructions(
  { instructions }: InstructionsList,
  isCondition: boolean,
  event: BaseEvent,
  scope: EventsScope,
  visitor: EventsVisitor,
): void {
  for (const instruction of instructions) {
    visitor.instruction?.(instruction, isCondition, scope, event);
    if (visitor.parameter) visitParameters(instruction, isCondition, event, scope, visitor);
    if (instruction.subInstructions)
      walkInstructions(instruction.subInstructions, isCondition, event, scope, visitor);
  }
}

function visitOwnParameters(event: BaseEvent, scope: EventsScope, visitor: EventsVisitor): void {
  event.parameters.forEach(({ type, expression }, index) => {
    const at = { type, extraInfo: '', objectName: '', siblings: [], index, event, isCondition: false };
    const text = visitor.parameter?.(expression.text, at, scope) ?? expression.text;
    if (text !== expression.text) expression.text = text;
  });
}

function visitParameters(
  instruction: Instruction,
  isCondition: boolean,
  event: BaseEvent,
  scope: EventsScope,
  visitor: EventsVisitor,
): void {
  const platform = JsPlatform.get();
  const metadata = MetadataProvider.getInstructionMetadata(platform, instruction.type, isCondition);
  const { parameters: texts } = instruction;
  const declared = metadata.parameters.parameters;
  let objectName = '';
  // As they were, also when the visitor has changed some.
  let siblings: readonly string[] = texts;
  for (let index = 0; index < texts.length; index++) {
    const valueType = declared[index]?.valueType;
    if (!valueType) break;
    const former = texts[index] as string;
    const { type, extraInfo } = valueType;
    const at = { type, extraInfo, objectName, siblings, index, event, instruction, isCondition };
    const text = visitor.parameter?.(former, at, scope) ?? former;
    if (text !== former) {
      if (siblings === texts) siblings = [...texts];
      texts[index] = text;
    }
    if (valueType.isObject()) objectName = former;
  }
}

/** Walks over all events of a project: scenes, external events, and the functions of its extensions. */
export function walkProject(project: Project, visitor: EventsVisitor): void {
  walkSheets(project, visitor);
  for (const extension of project.extensions) walkExtension(project, extension, visitor);
}

/** Walks over the events of the scenes and the external events. */
export function walkSheets(project: Project, visitor: EventsVisitor): void {
  for (const layout of project.layouts)
    walkEvents(layout.events, new EventsScope({ project, layout }), visitor);
  for (const externalEvents of project.externalEvents) {
    const layout = project.layouts.find(({ name }) => name === externalEvents.associatedLayout);
    walkEvents(externalEvents.events, new EventsScope({ project, layout, externalEvents }), visitor);
  }
}

/** Walks over the events of an extension: its free functions, and those of its behaviors and objects. */
export function walkExtension(
  project: Project,
  extension: EventsFunctionsExtension,
  visitor: EventsVisitor,
): void {
  const place = { project, extension };
  walkFunctions(extension.eventsFunctions, place, visitor);
  for (const behavior of extension.behaviors.entities)
    walkFunctions(behavior.eventsFunctions, { ...place, behavior }, visitor);
  for (const object of extension.objects.entities)
    walkFunctions(object.eventsFunctions, { ...place, object }, visitor);
}

export function walkFunctions(
  { functions }: EventsFunctionsContainer,
  place: EventsPlace,
  visitor: EventsVisitor,
): void {
  for (const eventsFunction of functions)
    walkEvents(eventsFunction.events, new EventsScope({ ...place, eventsFunction }), visitor);
}
