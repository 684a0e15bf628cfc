import { BoundObject } from '../binding/BoundObject';

/** Something in the events that can't work as is. */
export class ProjectDiagnostic extends BoundObject {
  static readonly UndeclaredVariable = 0;
  static readonly MissingBehavior = 1;
  static readonly UnknownObject = 2;
  static readonly MismatchedObjectType = 3;

  constructor(
    readonly type: number,
    /** The actual value: the name of a missing variable or object. */
    readonly actualValue: string,
    /** The expected value, such as the type of a missing behavior. */
    readonly expectedValue = '',
    /** The object that it is about; empty for a variable of the scene. */
    readonly objectName = '',
  ) {
    super();
  }

  getType(): number {
    return this.type;
  }
  getActualValue(): string {
    return this.actualValue;
  }
  getExpectedValue(): string {
    return this.expectedValue;
  }
  getObjectName(): string {
    return this.objectName;
  }
}
