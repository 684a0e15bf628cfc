import { BoundObject } from '../binding/BoundObject';
import { ExpressionNode } from './ExpressionNode';
import { parseExpression } from './parse';

/** Parses the texts that people type. It never fails: faulty text gives nodes that say what is wrong. */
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
