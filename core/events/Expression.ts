import { BoundObject } from '../binding/BoundObject';

/**
 * A text that somebody typed as a parameter. It is seen in the list that holds it, so that instructions can
 * keep their parameters as plain texts.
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
}
