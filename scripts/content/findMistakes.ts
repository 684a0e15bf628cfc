/*
 * Collects a project's mistakes from two sources, the check of its instructions and the generation
 * of code for each scene, and returns them as one list of sentences without duplicates.
 */
import './loadExtensions';
import { generateSceneCode } from '@core/generation/generateSceneCode';
import { DiagnosticReport } from '@core/project/DiagnosticReport';
import type { Project } from '@core/project/Project';
import { declareExtensions } from '@core/testing/declareExtensions';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';

/** Every error that the editor would report in a game, as messages. */
export function findMistakes(project: Project): string[] {
  declareExtensions(project);
  const wrongInstructions = findProjectDiagnosticErrors(project).map(
    (error) =>
      `${error.locationName}: ${'parameterValue' in error ? `"${error.parameterValue}" in ` : ''}"${error.instructionSentence}" (${error.instructionType})`,
  );
  // The generated code is dropped; only what the report gathers meanwhile counts. An object "Car"
  // with the value "Rise" is named "Car.Rise", and an empty part is left out with its dot.
  const missingThings = project.layouts.flatMap((layout) => {
    const report = new DiagnosticReport(layout.name);
    generateSceneCode(project, layout, report);
    return report.diagnostics.map(
      ({ actualValue, objectName }) =>
        `${layout.name}: there is no "${[objectName, actualValue].filter(Boolean).join('.')}".`,
    );
  });
  return [...new Set([...wrongInstructions, ...missingThings])];
}
