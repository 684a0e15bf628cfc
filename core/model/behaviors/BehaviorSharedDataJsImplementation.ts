import { JsContentImplementation } from './JsContentImplementation';

/** What a behavior type written in a script keeps once for each scene. */
export class BehaviorSharedDataJsImplementation extends JsContentImplementation {
  protected get className(): string {
    return 'BehaviorSharedDataJsImplementation';
  }
}
