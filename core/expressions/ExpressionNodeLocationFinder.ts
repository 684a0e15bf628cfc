import { ExpressionNode } from '../parser/ExpressionNode';
import { type Syntax, valuesIn } from '../parser/syntax';

export class ExpressionNodeLocationFinder {
  /** The innermost part that has the character at a position; the whole, where none has it. */
  static getNodeAtPosition(rootNode: ExpressionNode, position: number): ExpressionNode {
    const { expression } = rootNode;
    let found: Syntax = rootNode.syntax;
    for (;;) {
      const inner = valuesIn(found).find(({ start, end }) => start <= position && position < end);
      if (!inner) return new ExpressionNode(expression, found);
      found = inner;
    }
  }
}
