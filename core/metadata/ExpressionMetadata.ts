import { CodeExtraInformation } from './CodeExtraInformation';

/** A value that events can read: `Score.X()`, `RandomInRange(1, 6)`... */
export class ExpressionMetadata extends CodeExtraInformation {
  returnType: 'number' | 'string' = 'number';

  getReturnType(): string {
    return this.returnType;
  }
  isShown(): boolean {
    return !this.hidden;
  }
}
