/*
 * The types of the declarations in this folder: plain records. Their texts are those that users read: names in lists,
 * help beside them, and sentences in the events sheet, where parameters are in braces.
 */
import type { EventsKind } from '../metadata/CodeExtraInformation';
import type { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import type { PropertyRow } from '../tables/propertyTable';
import type { Parameters } from './parameters';

type Named<Item> = Readonly<Record<string, Item>>;

export interface ExtensionDeclaration {
  readonly name: string;
  readonly fullName: string;
  readonly help: string;
  readonly category: string;
  readonly icon: string;
  readonly helpPath?: string;
  /** Whether the types of what it declares start with its name. */
  readonly hasPrefix?: boolean;
  readonly events?: Named<EventDeclaration>;
  readonly behaviors?: Named<BehaviorDeclaration>;
  readonly objects?: Named<ObjectDeclaration>;
  readonly sections?: readonly Section[];
}

export interface EventDeclaration {
  readonly name: string;
  readonly help: string;
  readonly icon: string;
}

export interface ObjectDeclaration {
  readonly name: string;
  readonly help: string;
  readonly icon: string;
  readonly category?: string;
  readonly helpPath?: string;
  readonly assetStoreTag?: string;
  readonly openFullEditorLabel?: string;
  readonly isHidden?: boolean;
  /** Behaviors that come with it. */
  readonly behaviors?: readonly string[];
  /** The configuration of a new object of the type; the base of all objects has none. */
  readonly configuration?: () => ObjectConfiguration;
  readonly sections?: readonly Section[];
}

export interface BehaviorDeclaration {
  readonly name: string;
  /** What a new behavior of the type is called. */
  readonly defaultName: string;
  readonly help: string;
  readonly icon: string;
  readonly category?: string;
  readonly helpPath?: string;
  /** A capability of certain objects, which can't be added to others. */
  readonly isCapability?: boolean;
  readonly properties?: readonly PropertyRow[];
  readonly sections?: readonly Section[];
}

/** A group of instructions and expressions. */
export interface Section {
  readonly group: string;
  readonly icon: string;
  /** For free instructions: the object below `vnrt.evtTools` that has the functions. */
  readonly tools?: string;
  readonly context?: Context;
  /** The types of the conditions and actions leave the object's or behavior's name out. */
  readonly isUnscoped?: boolean;
  readonly values?: Named<Value>;
  readonly conditions?: Named<Condition>;
  readonly actions?: Named<Action>;
  readonly numbers?: Named<Entry>;
  readonly texts?: Named<Entry>;
}

/** What a free function gets first: the scene unless the section or the entry says otherwise. */
export type Context = 'currentScene' | 'objectsContext' | 'eventsFunctionContext' | 'none';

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

export interface Action extends Entry {
  readonly sentence: string;
  /** Adds an operator and a value. The sentence then only names what changes, and `get` reads it. */
  readonly changes?: Operand;
  readonly get?: string;
  /** Whether awaiting it is mandatory or optional. */
  readonly waits?: 'always' | 'optionally';
  /** The only events in which it makes sense. */
  readonly onlyFor?: EventsKind;
}

export interface Condition extends Entry {
  readonly sentence: string;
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
  /** Those before the value, and those after it. */
  readonly parameters?: Parameters;
  readonly options?: Parameters;
  readonly context?: Context;
  readonly get: string;
  readonly set?: string;
  /** The type and the name of the action, when they aren't made from the value's. */
  readonly action?: string;
  readonly actionName?: string;
  readonly isAdvanced?: boolean;
  readonly isHidden?: boolean;
}
