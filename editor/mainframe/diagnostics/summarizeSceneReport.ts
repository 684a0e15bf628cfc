/*
 * Condenses the diagnostics of a scene into labelled lists of names. A first pass sorts each
 * diagnostic into a set or into a map of sets by object, which removes duplicates. A second step
 * turns the groups that aren't empty into rows, in a fixed order of kinds.
 */
import type { DiagnosticReport } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { t } from '@foundation/i18n';

/** Returns a row for each kind of problem that code generation met in a scene. */
export function summarizeSceneReport(report: DiagnosticReport): [label: string, names: string][] {
  const missingObjects = new Set<string>();
  const misusedObjects = new Set<string>();
  const sceneVariables = new Set<string>();
  const objectVariables = new Map<string, Set<string>>();
  const objectBehaviors = new Map<string, Set<string>>();
  // Creates the set of an object at its first name. It relies on Set.add returning the set itself,
  // so that the same call can store it again.
  const add = (groups: Map<string, Set<string>>, key: string, name: string) =>
    groups.set(key, (groups.get(key) ?? new Set<string>()).add(name));

  for (const diagnostic of mapFor(0, report.count(), (index) => report.get(index))) {
    const [type, objectName] = [diagnostic.getType(), diagnostic.getObjectName()];
    // For an unknown object, the name is in the actual value; the other object problems take it
    // from getObjectName.
    if (type === vn.ProjectDiagnostic.UnknownObject) missingObjects.add(diagnostic.getActualValue());
    else if (type === vn.ProjectDiagnostic.MismatchedObjectType) misusedObjects.add(objectName);
    else if (type === vn.ProjectDiagnostic.MissingBehavior) {
      // The diagnostic holds only the behavior's type, so its metadata is needed for the name that
      // users know. If that name is empty, the type is shown instead.
      const behavior = vn.MetadataProvider.getBehaviorMetadata(
        vn.JsPlatform.get(),
        diagnostic.getExpectedValue(),
      );
      // Users can't add a hidden behavior: it comes with the object's type.
      if (behavior.isHidden()) misusedObjects.add(objectName);
      else add(objectBehaviors, objectName, behavior.getFullName() || diagnostic.getExpectedValue());
    } else if (objectName) add(objectVariables, objectName, diagnostic.getActualValue());
    else sceneVariables.add(diagnostic.getActualValue());
  }
  // An object that doesn't exist can also be reported as having the wrong type or lacking a hidden
  // behavior. It is then listed only as missing. This has to wait until the loop has ended,
  // because the diagnostics can come in either order.
  for (const name of missingObjects) misusedObjects.delete(name);

  // Rows of objects follow the order in which the objects were first reported, as a Map keeps its
  // insertion order. Names A and B in one set become "A, B".
  return [
    [t('Missing objects'), missingObjects] as const,
    [t('Objects used with wrong actions or conditions'), misusedObjects] as const,
    [t('Missing scene variables'), sceneVariables] as const,
    ...[...objectVariables].map(
      ([objectName, names]) =>
        [t('Missing variables for object "{objectName}"', { objectName }), names] as const,
    ),
    ...[...objectBehaviors].map(
      ([objectName, names]) =>
        [t('Missing behaviors for object "{objectName}"', { objectName }), names] as const,
    ),
  ]
    .filter(([, names]) => names.size > 0)
    .map(([label, names]) => [label, [...names].join(', ')]);
}
