import type { ExpressionCompletionDescription, ExpressionError, ExpressionNode } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import type { ParameterFieldProps } from '../../parameters/ParameterFieldProps';
import { getObjectParameterValueFor } from '../../parameters/parameterLookups';

/** Where an expression is written, and what it must produce. */
export interface ExpressionPlace {
  accessor: ProjectScopedContainersAccessor;
  expressionType: string;
  extraInfo: string;
  /** The object that variables, points or effects belong to. */
  objectName: string;
}

export const getExpressionPlace = (field: ParameterFieldProps, expressionType: string): ExpressionPlace => ({
  accessor: field.projectScopedContainersAccessor,
  expressionType,
  extraInfo: field.expressionTypeExtraInfo ?? field.parameterMetadata?.getExtraInfo() ?? '',
  objectName: getObjectParameterValueFor(field) ?? '',
});

export interface ExpressionHighlight {
  begin: number;
  /** Excluded. */
  end: number;
  message: string;
  type: 'error' | 'deprecated';
}

export interface ExpressionValidation {
  highlights: ExpressionHighlight[];
  errorText: string;
  /** There are errors, but none keeps the game from working. */
  isOnlyWarning: boolean;
}

const maxListedMessages = 10;

function withRootNode<Result>(text: string, read: (rootNode: ExpressionNode) => Result): Result {
  const parser = new vn.ExpressionParser2();
  try {
    return read(parser.parseExpression(text).get());
  } finally {
    parser.delete();
  }
}

const toHighlights = (errors: ExpressionError[], type: ExpressionHighlight['type']) =>
  errors.map((error) => ({
    begin: error.getStartPosition(),
    end: error.getEndPosition() + 1,
    message: error.getMessage(),
    type,
  }));

export function validateExpression(
  text: string,
  { accessor, expressionType, objectName, extraInfo }: ExpressionPlace,
  { showDeprecations = false } = {},
): ExpressionValidation {
  const platform = vn.JsPlatform.get();
  const validator = new vn.ExpressionValidator(
    platform,
    accessor.get(),
    expressionType,
    objectName,
    extraInfo,
  );
  try {
    withRootNode(text, (rootNode) => rootNode.visit(validator));
    const highlights = [
      ...toHighlights(validator.getAllErrors().toJSArray(), 'error'),
      ...toHighlights(showDeprecations ? validator.getDeprecationWarnings().toJSArray() : [], 'deprecated'),
    ];
    // Each word and sign of a text without its quotes is a mistake of its own, but for words that are variables.
    const isPlainText =
      expressionType === 'string' && !/["+(]/.test(text) && highlights.length > (text.includes(':') ? 0 : 1);
    const errorText = isPlainText
      ? t('Write texts in double quotes, and join them to values with a plus: "Score: " + Score')
      : highlights
          .slice(0, maxListedMessages)
          .map(({ message }, index) => (highlights.length > 1 ? `[${index + 1}] ${message}` : message))
          .join(' ');
    return {
      highlights,
      errorText,
      isOnlyWarning: validator.getAllErrors().size() > 0 && validator.getFatalErrors().size() === 0,
    };
  } finally {
    validator.delete();
  }
}

/** Describes what could be typed at the caret. */
export const getCompletionDescriptions = (
  text: string,
  caret: number,
  { accessor, expressionType, extraInfo, objectName }: ExpressionPlace,
): ExpressionCompletionDescription[] =>
  withRootNode(text, (rootNode) =>
    vn.ExpressionCompletionFinder.getCompletionDescriptionsFor(
      vn.JsPlatform.get(),
      accessor.get(),
      expressionType,
      extraInfo,
      objectName,
      rootNode,
      caret - 1,
    ).toJSArray(),
  );

/** Returns the type that a value must have to stand between two texts. */
export function getExpectedType(before: string, after: string, place: ExpressionPlace): string {
  const probe = `${before}fakeIdentifier`;
  return withRootNode(probe + after, (rootNode) =>
    vn.ExpressionTypeFinder.getType(
      vn.JsPlatform.get(),
      place.accessor.get(),
      place.expressionType,
      vn.ExpressionNodeLocationFinder.getNodeAtPosition(rootNode, probe.length - 1),
    ),
  );
}
