import { JsContentImplementation } from './JsContentImplementation';

/** A behavior type written in a script. */
export class BehaviorJsImplementation extends JsContentImplementation {
  protected get className(): string {
    return 'BehaviorJsImplementation';
  }
}
