import lte from 'semver/functions/lte';
import valid from 'semver/functions/valid';

/**
 * Whether lists of choices leave an entry out: it was deprecated before the project was made. What was deprecated
 * later stays, as the project may use it.
 */
export function isDeprecatedSinceProjectCreation(
  project: { getInitialVNVersion(): string },
  metadata: { isDeprecated(): boolean; getDeprecationVNVersion(): string },
): boolean {
  const creationVersion = project.getInitialVNVersion();
  const deprecationVersion = metadata.getDeprecationVNVersion();
  return (
    metadata.isDeprecated() &&
    valid(creationVersion) !== null &&
    valid(deprecationVersion) !== null &&
    lte(deprecationVersion, creationVersion)
  );
}
