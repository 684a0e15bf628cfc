import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsFunction,
  EventsFunctionsContainer,
  EventsFunctionsExtension,
} from '@core/library';
import { type EditOptions, edit, refactorWithSteps } from '@editor/project/edits/edit';
import type { EventsScope } from '@editor/project/scope/EventsScope';

export type EventsBasedEntity = EventsBasedBehavior | EventsBasedObject;

/** An extension, or one of its behaviors or objects (never both), or a function of any of these. */
export interface ExtensionScope extends EventsScope {
  readonly eventsFunctionsExtension: EventsFunctionsExtension;
}

export interface FunctionScope extends ExtensionScope {
  readonly eventsFunction: EventsFunction;
}

/** A function, behavior, object or test as the clipboard holds it. */
export interface CopiedPart {
  name: string;
  record: unknown;
  /** Where it comes from, if that is known. */
  extensionName: string | null;
  /** Whether its JavaScript may run without a question. */
  isTrusted: boolean;
}

export const getEntity = (scope: EventsScope): EventsBasedEntity | null =>
  scope.eventsBasedBehavior ?? scope.eventsBasedObject ?? null;

/** The methods of the scope's behavior or object, else the free functions. */
export const getFunctionsContainer = (scope: ExtensionScope): EventsFunctionsContainer =>
  (getEntity(scope) ?? scope.eventsFunctionsExtension).getEventsFunctions();

/** The same, but null for a function that no extension holds yet. */
export const findFunctionsContainer = (scope: EventsScope): EventsFunctionsContainer | null =>
  (getEntity(scope) ?? scope.eventsFunctionsExtension)?.getEventsFunctions() ?? null;

/** The actions with an operator that have this function as their getter. */
export const getReaders = (scope: EventsScope, getter: EventsFunction): EventsFunction[] =>
  findFunctionsContainer(scope)?.functions.filter(
    (each) => each.functionType === vn.EventsFunction.ActionWithOperator && each.getterName === getter.name,
  ) ?? [];

/** Runs a refactoring of the arguments in all calls of the scope's function, also in those of the undo steps. */
export const refactorCalls = (scope: EventsScope, called: EventsFunction, refactor: () => void): void =>
  refactorWithSteps(
    [called, ...getReaders(scope, called)].map(({ name }) => name),
    refactor,
  );

/** Whether the game calls a function of this name by itself. */
export function isLifecycleFunctionName(scope: EventsScope, name: string): boolean {
  const helper = vn.MetadataDeclarationHelper;
  if (scope.eventsBasedBehavior) return helper.isBehaviorLifecycleEventsFunction(name);
  if (scope.eventsBasedObject) return helper.isObjectLifecycleEventsFunction(name);
  return helper.isExtensionLifecycleEventsFunction(name);
}

/** Whether every object has an expression of this name: in events, one of a custom object would take its place. */
export const isObjectExpressionName = ({ eventsBasedObject }: EventsScope, name: string): boolean =>
  !!eventsBasedObject && vn.MetadataProvider.hasEveryObjectExpression(vn.JsPlatform.get(), name);

/** Gives the methods of the scope's behavior or object the leading parameters that stand for it. */
export function ensureProperParameters(scope: EventsScope): void {
  const { eventsFunctionsExtension: extension, eventsBasedBehavior, eventsBasedObject } = scope;
  if (!extension) return;
  const refactorer = vn.WholeProjectRefactorer;
  if (eventsBasedBehavior)
    refactorer.ensureBehaviorEventsFunctionsProperParameters(extension, eventsBasedBehavior);
  if (eventsBasedObject) refactorer.ensureObjectEventsFunctionsProperParameters(extension, eventsBasedObject);
}

/**
 * An `edit` of what the extension declares: its options, functions, parameters, behaviors, objects, properties. A
 * function that no extension holds yet is no part of the project, and is only changed.
 */
export function editExtension<Result = void>(
  place: EventsScope,
  change?: () => Result,
  options?: EditOptions,
): Result {
  const extension = place.eventsFunctionsExtension;
  if (!extension) return change?.() as Result;
  return edit({ kind: 'extensions', place, extensionNames: [extension.getName()] }, change, options);
}
