/** Whether an extension of the store fits this editor, and what an update of it breaks. */
import gt from 'semver/functions/gt';
import satisfies from 'semver/functions/satisfies';
import valid from 'semver/functions/valid';

interface ChangelogEntry {
  version: string;
  /** What has to be changed in projects: a markdown text. */
  breaking?: string;
}

interface ExtensionWithChangelog {
  changelog?: ChangelogEntry[];
}

export interface BreakingChange {
  version: string;
  changes: string;
}

export const isCompatibleWithEditorVersion = (
  editorVersion: string,
  requiredRange: string | null | undefined,
): boolean => !requiredRange || satisfies(editorVersion, requiredRange, { includePrerelease: true });

const hasBreakingText = (entry: ChangelogEntry): entry is Required<ChangelogEntry> => !!entry.breaking;
const areComparable = (...versions: string[]): boolean => versions.every((version) => valid(version));

/** What an update from the installed version breaks. Versions that can't be compared count as newer. */
export const getBreakingChanges = (
  installedVersion: string,
  { changelog = [] }: ExtensionWithChangelog,
): BreakingChange[] =>
  changelog
    .filter(hasBreakingText)
    .filter(({ version }) => !areComparable(version, installedVersion) || gt(version, installedVersion))
    .map(({ version, breaking }) => ({ version, changes: breaking }));

const indent = (text: string, prefix: string): string => `${prefix}${text.replaceAll('\n', `\n${prefix}`)}\n`;

/** The breaking changes that the installed version already went through, as markdown. */
export const getBreakingChangesText = (
  installedVersion: string,
  { changelog = [] }: ExtensionWithChangelog,
): string =>
  changelog
    .filter(hasBreakingText)
    .filter(({ version }) => areComparable(version, installedVersion) && !gt(version, installedVersion))
    .map(({ version, breaking }) => `- ${version}\n${indent(breaking, '  ')}`)
    .join('');

export const formatBreakingChanges = (changes: readonly BreakingChange[], prefix = ''): string =>
  changes.map((change) => indent(change.changes, prefix)).join('');

export const formatExtensionsBreakingChanges = (
  changes: ReadonlyMap<{ fullName: string }, readonly BreakingChange[]>,
): string =>
  [...changes]
    .map(([{ fullName }, ofExtension]) => `- ${fullName}\n${formatBreakingChanges(ofExtension, '  ')}`)
    .join('');
