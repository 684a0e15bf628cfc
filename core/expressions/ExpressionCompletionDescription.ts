/*
 * Carries one completion from the finder to an editor: its kind, the part of the text it replaces
 * and optional details. A single class serves all kinds, so the getters answer with a neutral
 * value for whatever the kind leaves out, and callers never receive undefined. The instances are
 * read-only after construction.
 */
import { BoundObject, nullObject } from '../binding/BoundObject';
import { ParameterMetadata } from '../metadata/ParameterMetadata';
import { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import { Variable } from '../model/variables/Variable';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Span } from '../parser/syntax';

/** The optional fields of each kind of completion. */
interface Details {
  /** What is expected there; for a property or parameter its own type. */
  readonly type?: string;
  readonly completion?: string;
  /**
   * What is typed so far, for kinds where the caller lists the names itself. Such descriptions
   * have no completion.
   */
  readonly prefix?: string;
  readonly objectName?: string;
  readonly behaviorName?: string;
  readonly isExact?: boolean;
  readonly isLastParameter?: boolean;
  readonly parameter?: ParameterMetadata;
  /**
   * Set for objects; the finder leaves it out for groups.
   */
  readonly configuration?: ObjectConfiguration;
  readonly variableType?: number;
  readonly variableScope?: number;
}

/** A completion: a name to insert, or a kind of names with their prefix. */
export class ExpressionCompletionDescription extends BoundObject {
  /**
   * The kind tells which getters are meaningful: the three WithPrefix kinds go with getPrefix(),
   * the others with getCompletion().
   */
  static readonly Object = 0;
  static readonly BehaviorWithPrefix = 1;
  static readonly ExpressionWithPrefix = 2;
  static readonly Variable = 3;
  static readonly TextWithPrefix = 4;
  static readonly Property = 5;
  static readonly Parameter = 6;

  constructor(
    private readonly kind: number,
    private readonly replaced: Span,
    private readonly details: Details,
  ) {
    super();
  }

  getCompletionKind(): number {
    return this.kind;
  }
  /**
   * Equal to the end position where the completion is purely inserted, as behind the dot of
   * "Gull.", where both are 5.
   */
  getReplacementStartPosition(): number {
    return this.replaced.start;
  }
  /** Exclusive. */
  getReplacementEndPosition(): number {
    return this.replaced.end;
  }
  getType(): string {
    return this.details.type ?? '';
  }
  getCompletion(): string {
    return this.details.completion ?? '';
  }
  getPrefix(): string {
    return this.details.prefix ?? '';
  }
  getObjectName(): string {
    return this.details.objectName ?? '';
  }
  getBehaviorName(): string {
    return this.details.behaviorName ?? '';
  }
  /** The name is complete as is. */
  isExact(): boolean {
    return this.details.isExact ?? false;
  }
  /** No other value has to follow it. */
  isLastParameter(): boolean {
    return this.details.isLastParameter ?? true;
  }
  getParameterMetadata(): ParameterMetadata {
    return this.details.parameter ?? nullObject(ParameterMetadata);
  }
  hasObjectConfiguration(): boolean {
    return this.details.configuration !== undefined;
  }
  /**
   * Ask hasObjectConfiguration() first: without a configuration this returns a null object, which
   * can't be told from a real one by a check for undefined.
   */
  getObjectConfiguration(): ObjectConfiguration {
    return this.details.configuration ?? nullObject(ObjectConfiguration);
  }
  /**
   * Unknown is also the answer for kinds that aren't variables.
   */
  getVariableType(): number {
    return this.details.variableType ?? Variable.Unknown;
  }
  getVariableScope(): number {
    return this.details.variableScope ?? VariablesContainer.Unknown;
  }
}
