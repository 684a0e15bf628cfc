/* The types of the declarations in this folder: plain records. */
import type { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import type { PropertyRow } from '../tables/propertyTable';
import type { Named, Section } from '../tables/sections';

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
