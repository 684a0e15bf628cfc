import { RuntimeObject, registerObject } from '@runtime/engine';

export class DummyRuntimeObject extends RuntimeObject {
  getText(): string {
    const content = this.data['content'] as { property1?: string } | undefined;
    return content?.property1 ?? '';
  }

  /** What the action of the object calls. */
  myMethod(number: number, text: string): void {
    console.log('Hello from the dummy object', this.getText(), number, text);
  }
}

registerObject('MyDummyExtension::DummyObject', DummyRuntimeObject);
