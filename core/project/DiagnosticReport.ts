/*
 * Pairs a scene name with a list of diagnostics, which callers read by count and index.
 */
import { BoundObject } from '../binding/BoundObject';
import { itemAt } from '../binding/namedList';
import type { ProjectDiagnostic } from './ProjectDiagnostic';

/** The diagnostics of the events of one scene. */
export class DiagnosticReport extends BoundObject {
  readonly diagnostics: ProjectDiagnostic[];

  constructor(
    readonly sceneName = '',
    diagnostics: readonly ProjectDiagnostic[] = [],
  ) {
    super();
    // Copies the list, so that changing the caller's array later doesn't change the report.
    this.diagnostics = [...diagnostics];
  }

  getSceneName(): string {
    return this.sceneName;
  }
  count(): number {
    return this.diagnostics.length;
  }
  get(index: number): ProjectDiagnostic {
    return itemAt(this.diagnostics, index, 'diagnostic');
  }
}
