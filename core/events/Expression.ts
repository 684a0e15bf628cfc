import { BoundObject } from '../binding/BoundObject';
import { ExpressionNode } from '../parser/ExpressionNode';
import { parseExpression } from '../parser/parse';

/**
 * The text of a parameter. It is a view into the list that holds it, so that instructions can store their parameters as
 * plain strings.
 */
export class Expression extends BoundObject {
  constructor(
    private readonly texts: string[] = [''],
    private readonly index = 0,
  ) {
    super();
  }

  get text(): string {
    return this.texts[this.index] ?? '';
  }
  set text(text: string) {
    this.texts[this.index] = text;
  }

  getPlainString(): string {
    return this.text;
  }
  getRootNode(): ExpressionNode {
    return new ExpressionNode(parseExpression(this.text));
  }
}
