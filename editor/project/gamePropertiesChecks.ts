/*
 * Checks a project's package name, name and version before packaging, and logs behaviors whose
 * required behavior is not properly set. The property check only collects: it gathers errors into
 * lists by property, already translated, and the box is shown by a separate function that takes
 * that result. A caller therefore runs the check first, passes the errors on, and continues only
 * if the answer is true. The behavior check stands apart, and writes to the console alone.
 */
import type { Project } from '@core/library';
import { msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import type { I18n } from '@lingui/core';
import { mapVector } from './mapFor';

/**
 * Both texts are translated when the error is collected, so a change of language needs a new
 * check.
 */
export interface ProjectPropertyError {
  type: 'error';
  message: string;
  extraExplanation: string;
}

/** By the property that the user has to look at. */
export type ProjectPropertiesErrors = Record<string, ProjectPropertyError[]>;

/** "com.example.mygame": what application stores ask for. */
export const isValidPackageName = (text: string): boolean =>
  /^[a-z][a-z0-9_]*(\.[a-z][a-z0-9_]*)+$/i.test(text);

/**
 * Shared by the errors about a name that was entered but is not acceptable; an empty name has an
 * explanation of its own.
 */
const changePackageName = msg('Change the package name in the game properties.');

/**
 * Gives the first problem only, so the order of the checks matters: an empty name would fail the
 * pattern too, but gets the clearer message. Null means that the name is fine.
 */
function findPackageNameError(packageName: string) {
  if (!packageName)
    return {
      message: msg('The package name is empty.'),
      extraExplanation: msg('Choose and enter a package name in the game properties.'),
    };
  // 254 characters is the longest length that passes.
  if (packageName.length >= 255)
    return { message: msg('The package name is too long.'), extraExplanation: changePackageName };
  // The pattern wants at least two parts, each starting with a letter: "com.mygame" passes, while
  // "mygame" and "com.2dgame" don't.
  if (!isValidPackageName(packageName))
    return {
      message: msg(
        'The package name is containing invalid characters or not following the convention "xxx.yyy.zzz" (numbers allowed after a letter only).',
      ),
      extraExplanation: changePackageName,
    };
  return null;
}

/** The errors that prevent packaging. Empty if there are none. */
export function getProjectPropertiesErrors(i18n: I18n, project: Project): ProjectPropertiesErrors {
  const errors: ProjectPropertiesErrors = {};
  const add = (property: string, error: ReturnType<typeof findPackageNameError>) => {
    // Lets a check hand over its result directly, null included.
    if (!error) return;
    // The list is made with the first error, so a property without errors has no key, and a
    // project without errors gives an empty object.
    errors[property] ??= [];
    errors[property].push({
      type: 'error',
      message: i18n._(error.message),
      extraExplanation: i18n._(error.extraExplanation),
    });
  };
  add('packageName', findPackageNameError(project.getPackageName()));
  if (!project.getName())
    add('name', {
      message: msg('The name of your game is empty'),
      extraExplanation: msg('Change the name in the project properties.'),
    });
  if (project.getVersion().split('.').length < 3)
    add('packageName', {
      message: msg("The version that you've set for the game is invalid."),
      extraExplanation: msg('Enter a version in the game properties.'),
    });
  return errors;
}

/** Shows the errors, if any. Returns true when there are none. */
export function displayProjectErrorsBox(i18n: I18n, errors: ProjectPropertiesErrors): boolean {
  // Flattens the lists of the properties into one line per error. The explanations are not part of
  // the box.
  const lines = Object.values(errors).flatMap((ofProperty) =>
    ofProperty.map(({ message }) => `- ${message}`),
  );
  if (lines.length === 0) return true;
  const introduction = i18n._('Your game has some invalid elements, please fix these before continuing:');
  showErrorBox({
    message: `${introduction}\n\n${lines.join('\n')}`,
    errorId: 'project-invalid-settings-error',
    doNotReport: true,
  });
  return false;
}

/** Warns extension developers about behaviors that require a missing behavior. Changes nothing. */
export function logInvalidRequiredBehaviorProperties(project: Project): void {
  const problems = vn.WholeProjectRefactorer.findInvalidRequiredBehaviorProperties(project);
  // Called for its visits only; what it returns is dropped.
  mapVector(problems, (problem) => {
    const object = problem.getSourceObject();
    const expectedType = problem.getExpectedBehaviorTypeName();
    // The names of the object's behaviors that would fit, turned into an array for joining. If
    // there are none, the message says "(none)".
    const names = vn.WholeProjectRefactorer.getBehaviorsWithType(object, expectedType).toJSArray();
    console.error(
      `Invalid value for required behavior property "${problem.getSourcePropertyName()}" in object ${object.getName()} for behavior ${problem.getSourceBehaviorContent().getName()}.`,
    );
    console.info(
      `Expected behavior of type ${expectedType}. Possibles values are: ${names.join(', ') || '(none)'}.`,
    );
  });
}
