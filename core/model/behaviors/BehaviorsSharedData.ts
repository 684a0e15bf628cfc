import { findSharedDataImplementation } from '../types';
import { BehaviorContent } from './BehaviorContent';
import type { ContentImplementation } from './JsContentImplementation';

/** What all behaviors of a name share in a scene. */
export class BehaviorsSharedData extends BehaviorContent {
  static override readonly trackedName = 'BehaviorsSharedData';

  protected findImplementation(): ContentImplementation | undefined {
    return findSharedDataImplementation(this.type, this.project);
  }
}
