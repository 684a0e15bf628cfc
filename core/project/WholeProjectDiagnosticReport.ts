import { BoundObject } from '../binding/BoundObject';
import { itemAt } from '../binding/namedList';
import type { DiagnosticReport } from './DiagnosticReport';

/** What the last code generation found in the events, scene by scene. */
export class WholeProjectDiagnosticReport extends BoundObject {
  readonly reports: DiagnosticReport[] = [];

  hasAnyIssue(): boolean {
    return this.reports.some(({ diagnostics }) => diagnostics.length > 0);
  }
  count(): number {
    return this.reports.length;
  }
  get(index: number): DiagnosticReport {
    return itemAt(this.reports, index, 'report');
  }
}
