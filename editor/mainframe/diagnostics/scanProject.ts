import type { Project } from '@core/library';
import { type DiagnosticError, findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';

/** A scan that fails finds nothing: it must keep neither the report nor a preview from opening. */
export function scanProject(project: Project): DiagnosticError[] {
  try {
    return findProjectDiagnosticErrors(project);
  } catch (error) {
    console.error('Error scanning project for validation errors:', error);
    return [];
  }
}
