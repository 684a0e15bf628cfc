/*
 * Parses expression text into a root node and wraps it in a holder, from which callers take it
 * with get(); repeated calls return the same node.
 */
import { BoundObject } from '../binding/BoundObject';
import { ExpressionNode } from '../parser/ExpressionNode';
import { parseExpression } from '../parser/parse';

/** Parses expressions. It never fails: invalid text yields nodes with diagnostics. */
export class ExpressionParser2 extends BoundObject {
  parseExpression(text: string): ParsedExpressionHolder {
    return new ParsedExpressionHolder(new ExpressionNode(parseExpression(text)));
  }
}

export class ParsedExpressionHolder extends BoundObject {
  constructor(private readonly rootNode: ExpressionNode) {
    super();
  }
  get(): ExpressionNode {
    return this.rootNode;
  }
}
