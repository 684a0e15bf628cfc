import type { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Instruction } from '../events/Instruction';
import { type ParameterPlace, walkProject } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import type { Project } from '../project/Project';
import { rewriteCalls } from './rewriteCalls';

/** Null for the free functions of an extension. */
export type FunctionOwner = EventsBasedBehavior | EventsBasedObject | null;

/** An instruction, or an expression in one of the texts of events. */
export interface Call {
  readonly isExpression: boolean;
  /** The index of a parameter's value is the position of the parameter, plus this. */
  readonly offset: number;
  /** The object before the name of an expression, which isn't among the values. */
  readonly objectName: string;
  readonly scope: EventsScope;
  /** The object that has the former content of this call. */
  readonly keeper: object;
  /** Tells the call from the others with this keeper. */
  readonly key: string;
}

/** Changes the values of a call in place. */
export type ChangeValues = (values: string[], call: Call) => void;

/** Of the fields of events themselves, their conditions keep it: the record of an event is often copied. */
export const keeperOf = ({ instruction, event }: ParameterPlace): object =>
  instruction ?? event.conditions ?? event;

/** A function, and the actions with an operator that take its parameters because it is their getter. */
export function withReaders(
  eventsFunction: EventsFunction,
  { functions }: EventsFunctionsContainer,
): EventsFunction[] {
  const readers = functions.filter(
    ({ functionType, getterName }) =>
      functionType === EventsFunction.ActionWithOperator && getterName === eventsFunction.name,
  );
  return [eventsFunction, ...readers];
}

/** All calls of a function in a project, also those in its own events. */
export class FunctionCalls {
  private readonly functions: EventsFunctionsContainer;
  private readonly ownerType: string;
  private readonly instructionTypes: ReadonlySet<string>;
  /** Instructions of free functions start with a parameter that the function doesn't have. */
  readonly offsetInInstructions: number;

  constructor(
    private readonly project: Project,
    extension: EventsFunctionsExtension,
    owner: FunctionOwner,
    readonly called: EventsFunction,
  ) {
    this.functions = (owner ?? extension).eventsFunctions;
    this.ownerType = owner ? `${extension.name}::${owner.name}` : extension.name;
    this.instructionTypes = new Set(
      withReaders(called, this.functions).map(({ name }) => `${this.ownerType}::${name}`),
    );
    this.offsetInInstructions = owner ? 0 : 1;
  }

  /** Expressions first: they are read by the declarations, which instructions match until they are changed. */
  change(change: ChangeValues): void {
    this.changeTexts((text, _at, changeCallsIn) => changeCallsIn(text, change));
    this.changeInstructions(change);
  }

  isInstruction = (instruction: Instruction | undefined): boolean =>
    !!instruction && this.instructionTypes.has(instruction.type);

  changeInstructions(change: ChangeValues): void {
    const call = { isExpression: false, offset: this.offsetInInstructions, objectName: '', key: '' };
    walkProject(this.project, {
      instruction: (instruction, _isCondition, scope) => {
        if (this.isInstruction(instruction))
          change(instruction.parameters, { ...call, scope, keeper: instruction });
      },
    });
  }

  /** Rewrites the texts that may have calls. */
  changeTexts(
    rewrite: (
      text: string,
      at: ParameterPlace,
      changeCallsIn: (text: string, change: ChangeValues) => string,
    ) => string,
  ): void {
    const offset = -this.functions.ownParametersCount;
    walkProject(this.project, {
      parameter: (text, at, scope) => {
        if (!text.includes(this.called.name)) return text;
        const call = { isExpression: true, offset, scope, keeper: keeperOf(at) };
        return rewrite(text, at, (source, change) => {
          let count = 0;
          return rewriteCalls(source, at, scope, this.isExpression, (values, objectName) => {
            change(values, { ...call, objectName, key: `${at.index} ${count++}` });
            return values;
          });
        });
      },
    });
  }

  private readonly isExpression = (use: NameUse): boolean =>
    use.kind === 'expression' &&
    (this.functions.ownParametersCount === 0
      ? use.name === `${this.ownerType}::${this.called.name}`
      : use.name === this.called.name && use.ownerType === this.ownerType);
}
