import { BoundObject } from '../binding/BoundObject';
import type { ParsedExpression, Syntax } from './syntax';

/** A visitor of an expression, from a node down. */
export interface ExpressionVisitor {
  visitNode(node: ExpressionNode): void;
}

/** A parsed expression, or a part of one, as callers reach it. */
export class ExpressionNode extends BoundObject {
  constructor(
    readonly expression: ParsedExpression,
    readonly syntax: Syntax = expression.root,
  ) {
    super();
  }

  visit(visitor: ExpressionVisitor): void {
    visitor.visitNode(this);
  }
}
