/*
 * How instructions and expressions are declared: plain records, in sections. Their texts are those that users read:
 * names in lists, help beside them, and sentences in the events sheet, where parameters are in braces.
 * `declareSections.ts` declares them.
 */
import type { EventsKind } from '../metadata/CodeExtraInformation';
import type { Parameters } from './parameters';

export type Named<Item> = Readonly<Record<string, Item>>;

/** Instructions and expressions that have their group and icon in common, by the last part of their types. */
export interface Section {
  readonly group?: string;
  readonly icon: string;
  /** The icon of conditions and actions in the sheet. */
  readonly smallIcon?: string;
  /** For free instructions: the object below `vnrt.evtTools` that has the functions. */
  readonly tools?: string;
  readonly context?: Context;
  /** The types of the conditions and actions leave the object's or behavior's name out. */
  readonly isUnscoped?: boolean;
  /** Whether all of it is. */
  readonly isHidden?: boolean;
  readonly values?: Named<Value>;
  readonly conditions?: Named<Condition>;
  readonly actions?: Named<Action>;
  readonly numbers?: Named<Entry>;
  readonly texts?: Named<Entry>;
}

/** What a free function gets first: the scene unless the section or the entry says otherwise. */
export type Context =
  'currentScene' | 'currentContainer' | 'objectsContext' | 'eventsFunctionContext' | 'none';

/** What all kinds of instructions and expressions have. */
export interface Entry {
  readonly name: string;
  readonly help: string;
  readonly parameters?: Parameters;
  /**
   * The function of the tools, or the method of the object or behavior, that implements it. Empty where the code
   * generation does it all.
   */
  readonly call: string;
  readonly context?: Context;
  readonly isSimple?: boolean;
  readonly isAdvanced?: boolean;
  /** Deprecated: it still works, but something better is offered. */
  readonly isHidden?: boolean;
}

/** The value that is after an operator. */
export interface Operand {
  readonly type: string;
  /** "Value" or "Text" when there is none. */
  readonly label?: string;
  readonly extraInfo?: string;
}

interface Instruction extends Entry {
  readonly sentence: string;
  /** Advice on when to use it. */
  readonly hint?: string;
  readonly helpPath?: string;
}

export interface Action extends Instruction {
  /** After the value. */
  readonly options?: Parameters;
  /** Adds an operator and a value. The sentence then only names what changes, and `get` reads it. */
  readonly changes?: Operand;
  readonly get?: string;
  /** Whether awaiting it is mandatory or optional. */
  readonly waits?: 'always' | 'optionally';
  /** The only events in which it makes sense. */
  readonly onlyFor?: EventsKind;
}

export interface Condition extends Instruction {
  /** Adds an operator and a value. The sentence then only names what is compared. */
  readonly compares?: Operand;
  /** Keeps those instances for which it is true, and so has to know when it is inverted. */
  readonly picks?: boolean;
  readonly hasSubConditions?: boolean;
}

/** A value that events read and compare, and can change when there is a setter. */
export interface Value {
  readonly name: string;
  /** Names the value: "the width". */
  readonly subject: string;
  /** The same for the sentence, with the parameters that matter. */
  readonly sentence?: string;
  readonly type?: 'number' | 'string' | 'boolean';
  readonly value?: Operand;
  /** The parameters before the value, and those after it. */
  readonly parameters?: Parameters;
  readonly options?: Parameters;
  readonly context?: Context;
  readonly get: string;
  readonly set?: string;
  /** The type and the name of the action, when they aren't made from the value's. */
  readonly action?: string;
  readonly actionName?: string;
  readonly isSimple?: boolean;
  readonly isAdvanced?: boolean;
  readonly isHidden?: boolean;
}
