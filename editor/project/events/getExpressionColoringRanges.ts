/*
 * Asks the core library which parts of a parsed expression are numbers, objects, variables or
 * operators, turns each answer into a range with a class name, and lets `coverText` complete them
 * into ranges over the text. Positions are indexes into `text`, so `rootNode` must have been
 * parsed from that same text.
 */
import type { ExpressionNode, Platform, ProjectScopedContainers } from '@core/library';
import { coverText, type TextRange } from '@foundation/text/textRanges';
import { mapVector } from '../mapFor';

/** The ranges of an expression, coloured by what each part is. */
export function getExpressionColoringRanges({
  text,
  platform,
  projectScopedContainers,
  rootType,
  rootNode,
}: {
  text: string;
  platform: Platform;
  projectScopedContainers: ProjectScopedContainers;
  rootType: string;
  rootNode: ExpressionNode;
}): TextRange[] {
  // These names hide the built-in `Number` and `Object` in the rest of the function.
  const { Number, Object, Variable, Operator } = vn.ExpressionColorationDescription;
  const classNames = new Map([
    [Number, 'number'],
    [Object, 'objectInExpression'],
    [Variable, 'variable'],
    [Operator, 'operator'],
  ]);
  const descriptions = vn.ExpressionSyntaxColoringHelper.getColorationDescriptionsFor(
    platform,
    projectScopedContainers,
    rootType,
    rootNode,
  );
  const pieces = mapVector(descriptions, (description) => ({
    startIndex: description.getStartPosition(),
    endIndex: description.getEndPosition(),
    props: {
      className: `instruction-parameter ${classNames.get(description.getColorationKind()) ?? 'string'}`,
    },
  }));
  return coverText(text, pieces, 'color-part');
}
