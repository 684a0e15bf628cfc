import type { ChangeLines } from '../model/changeLists';
import type { EditorFunctionEnvironment } from '../model/EditorFunction';
import type { InstancesScope } from '../scopes/instancesScope';

/** One call that changes a scene, an external layout or a variant, and what it has done so far. */
export interface SceneChange extends ChangeLines {
  /** Resolved again after a rename, so that its label is current. */
  scope: InstancesScope;
  environment: EditorFunctionEnvironment;
}
