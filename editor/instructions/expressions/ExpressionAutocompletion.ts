import type { ObjectConfiguration } from '@core/library';
import type { MessageDescriptor } from '@foundation/i18n';
import type { ReactNode } from 'react';
import type { EnumeratedExpression } from '../catalogue/CatalogueEntry';

interface CompletionText {
  completion: string;
  /** What follows the completion, unless the text already goes on with it. */
  suffix?: '.' | '::' | ', ' | '()';
  /** The characters that it replaces, end excluded. Without it, the whole text. */
  range?: { start: number; end: number };
}

export type ExpressionAutocompletion = CompletionText &
  (
    | { kind: 'Expression'; expression: EnumeratedExpression; shouldConvertToString: boolean }
    | { kind: 'Object'; objectConfiguration: ObjectConfiguration | null }
    | { kind: 'Behavior'; behaviorType: string }
    | { kind: 'Variable'; variableType: number; variableScope: number }
    | { kind: 'Property' | 'Parameter'; valueType: string }
    | { kind: 'Text' }
  );

/** A command listed after the completions, such as "Add variable...". */
export interface AdditionalAction {
  id: string;
  translatableValue: MessageDescriptor;
  renderIcon: () => ReactNode;
  onClick: () => void;
}
