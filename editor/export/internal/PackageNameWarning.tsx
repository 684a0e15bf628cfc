/*
 * Warns that the package name of the project still holds the placeholder com.example, with a text
 * that fits the kind of platform, and otherwise shows nothing.
 */
import type { Project } from '@core/library';
import { i18n, msg } from '@foundation/i18n';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';

/**
 * The keys are also the allowed values of the "type" prop, so a new kind only needs an entry here.
 */
const warnings = {
  mobile: msg(
    'The package name begins with com.example, make sure you replace it with an unique one to be able to publish your game on app stores.',
  ),
  desktop: msg(
    'The package name begins with com.example, make sure you replace it with an unique one, else installing your game might overwrite other games.',
  ),
};

export function PackageNameWarning({
  project,
  type,
}: {
  project: Project;
  type: keyof typeof warnings | undefined;
}) {
  // Pipelines without a type get no warning, whatever the package name is.
  if (!type || !project.getPackageName().includes('com.example')) return null;
  return (
    <DismissableNoticeMessage identifier="project-should-have-unique-package-name" kind="warning">
      {i18n._(warnings[type])}
    </DismissableNoticeMessage>
  );
}
