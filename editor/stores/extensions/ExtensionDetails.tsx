/*
 * Presents one store extension against what the project has installed, and exports the checks that
 * other screens use for their buttons. The fields of ShownExtension are enough to draw the
 * version, authors and notices at once; the descriptions and help link need the full header, which
 * is loaded from headerUrl through a catalogue. The installed copy, looked up by name, decides the
 * version text, the breaking changes and whether an issue can be reported.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import {
  formatBreakingChanges,
  getBreakingChanges,
  getBreakingChangesText,
  isCompatibleWithEditorVersion,
} from '@editor/project/extensionVersions';
import { Catalogue } from '@editor/services/Catalogue';
import { CatalogueContent } from '@editor/services/CatalogueContent';
import { type ExtensionShortHeader, getExtensionHeader } from '@editor/services/extensionRegistry';
import { t } from '@foundation/i18n';
import { getAppVersion } from '@foundation/version';
import { HelpButton } from '@ui/buttons/HelpButton';
import { UserChip } from '@ui/chips/UserChip';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { RowStack } from '@ui/layout/RowStack';
import { IconContainer } from '@ui/media/IconContainer';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { type ReactNode, useMemo } from 'react';
import { ReportIssueButton } from './ReportIssueButton';

/** What all screens need to know of an extension: also of those that are shown for a behavior or an object in them. */
export type ShownExtension = Pick<
  ExtensionShortHeader,
  | 'name'
  | 'fullName'
  | 'version'
  | 'varnothVersion'
  | 'tier'
  | 'previewIconUrl'
  | 'authors'
  | 'changelog'
  | 'headerUrl'
>;

/**
 * Asks whether the name exists before getting it, so callers can rely on null for an extension the
 * project lacks.
 */
export const findInstalledExtension = (project: Project, name: string): EventsFunctionsExtension | null =>
  project.hasEventsFunctionsExtensionNamed(name) ? project.getEventsFunctionsExtension(name) : null;

/**
 * Compares the running app's version with the one the extension states. The label, the notice and
 * the install buttons all rest on this one answer.
 */
export const isCompatible = ({ varnothVersion }: Pick<ShownExtension, 'varnothVersion'>): boolean =>
  isCompatibleWithEditorVersion(getAppVersion(), varnothVersion);

/** What the button does that installs it. */
export function getInstallLabel(project: Project, extension: ShownExtension): string {
  // The order of the checks matters: an incompatible extension says so even when it is installed,
  // and one that didn't come from the store is replaced, whatever its version. Versions are only
  // compared for equality. With 1.0.0 installed and 1.2.0 in the store, the label is 'Update', or
  // the one with the warning if the tier is 'experimental'; with 1.2.0 on both sides it is
  // 'Re-install'.
  const installed = findInstalledExtension(project, extension.name);
  if (!isCompatible(extension)) return t('Not compatible');
  if (!installed) return t('Install in project');
  if (!isExtensionFromStore(installed)) return t('Replace existing extension');
  if (installed.getVersion() === extension.version) return t('Re-install');
  return extension.tier === 'experimental' ? t('Update (could break the project)') : t('Update');
}

interface ExtensionDetailsProps {
  project: Project;
  extension: ShownExtension;
  /** The buttons, where no dialog has them. */
  children?: ReactNode;
}

/** What the store says about an extension, for those who think of installing it. */
export function ExtensionDetails({ project, extension, children }: ExtensionDetailsProps) {
  // Taken out so that the memo depends on the address alone. Another extension object with the
  // same headerUrl keeps the catalogue and what it has loaded, while a different address starts a
  // new one.
  const { headerUrl } = extension;
  const details = useMemo(
    () => new Catalogue('extension', 'asset', () => getExtensionHeader({ headerUrl })),
    [headerUrl],
  );
  // Looked up on every render rather than memoized, because installing changes what the project
  // holds without this component being told.
  const installed = findInstalledExtension(project, extension.name);
  // Undefined when the project lacks the extension; the version line then shows the store's
  // version alone, and the breaking changes are left out.
  const installedVersion = installed?.getVersion();
  const { version } = extension;
  return (
    <ColumnStack noMargin>
      <RowStack noMargin alignItems="flex-start">
        <IconContainer src={extension.previewIconUrl} alt={extension.fullName} size={64} />
        <div>
          <Text noMargin>
            {installedVersion && installedVersion !== version
              ? t('Version {0} ({1} available)', { 0: installedVersion, 1: version })
              : t('Version {0}', { 0: version })}
          </Text>
          {extension.authors?.map((author) => (
            <UserChip key={author.id} user={author} isClickable />
          ))}
        </div>
      </RowStack>
      {children}
      <CatalogueContent
        catalogue={details}
        errorText={t(
          "Can't load the extension registry. Verify your internet connection or try again later.",
        )}
      >
        {(header) => (
          <>
            <Text noMargin>{header.shortDescription}</Text>
            <MarkdownText
              source={withoutStart(header.description, header.shortDescription)}
              isStandaloneText
            />
            <div>
              <HelpButton helpPagePath={header.helpPath} />
            </div>
          </>
        )}
      </CatalogueContent>
      {extension.tier === 'experimental' && (
        <NoticeMessage kind="warning">
          {t(
            "This is an extension made by a community member and it only got through a light review by the Varnoth extension team. As such, we can't guarantee it meets all the quality standards of fully reviewed extensions.",
          )}
        </NoticeMessage>
      )}
      {!isCompatible(extension) && (
        <NoticeMessage kind="error">
          {t(
            'Unfortunately, this extension requires a newer version of Varnoth to work. Update Varnoth to be able to use this extension in your project.',
          )}
        </NoticeMessage>
      )}
      {installedVersion !== undefined && (
        <BreakingChanges installedVersion={installedVersion} extension={extension} />
      )}
      {installed && (
        <div>
          <ReportIssueButton installed={installed} storeVersion={version} />
        </div>
      )}
    </ColumnStack>
  );
}

/**
 * Keeps the short description, which is shown right above, from being read twice. 'Adds a timer.
 * Start it with an action.' with the start 'Adds a timer.' leaves 'Start it with an action.'; a
 * text that begins otherwise is returned whole.
 */
const withoutStart = (text: string, start: string): string =>
  text.startsWith(start) ? text.slice(start.length).trimStart() : text;

/**
 * Splits the changelog by the installed version: changes that an update would bring are open to
 * view, while those the project is already past are folded away. Each part is left out when its
 * text is empty, so there may be nothing to see.
 */
function BreakingChanges({
  installedVersion,
  extension,
}: {
  installedVersion: string;
  extension: ShownExtension;
}) {
  // This list still has to be formatted, while the call below gives Markdown text directly.
  const changes = formatBreakingChanges(getBreakingChanges(installedVersion, extension));
  const previous = getBreakingChangesText(installedVersion, extension);
  return (
    <>
      {changes && (
        <div>
          <Text size="sub-title">{t('Breaking changes')}</Text>
          <MarkdownText source={changes} isStandaloneText />
        </div>
      )}
      {previous && (
        <FoldingSection noMargin>
          <FoldingSectionHeader>
            <Text size="sub-title">{t('Previous breaking changes (no longer relevant)')}</Text>
          </FoldingSectionHeader>
          <FoldingSectionBody>
            <MarkdownText source={previous} isStandaloneText />
          </FoldingSectionBody>
        </FoldingSection>
      )}
    </>
  );
}
