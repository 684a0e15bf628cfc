/*
 * Shows the dialog for publishing, exporting and inviting collaborators. The chosen section and
 * subsection decide which screen the publish tab shows: the start, the cards of a section, or one
 * exporter. A subsection leads either to an online build or, by its key, to one of the exporters
 * passed in as props. Whatever runs inside reports when it is busy, and the dialog then locks its
 * tabs, cards and ways out.
 */
import type { Project } from '@core/library';
import { CollaboratorsPanel } from '@editor/account/collaborators/CollaboratorsPanel';
import { EndsWithUser } from '@editor/account/EndsWithUser';
import { useGameRegistration } from '@editor/games/useGameRegistration';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { i18n, msg, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { TextButton } from '@ui/buttons/TextButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { Tabs } from '@ui/layout/Tabs';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { ChevronLeft } from 'lucide-react';
import { type CSSProperties, useContext, useEffect, useState } from 'react';
import type { ExporterEntry } from './exporters';
import { ExportLauncher } from './internal/ExportLauncher';
import { ExportSectionCard } from './internal/ExportSectionCard';
import {
  type ExportChoice,
  type ExportSection,
  type ExportSubSection,
  exportSections,
  gamesWebsiteSubSection,
  getSubSections,
} from './internal/exportSections';
import { ExportsButton } from './online/ExportsButton';
import { OnlineExport } from './online/OnlineExport';
import { onlineExporters } from './online/onlineExporters';
import type { UploadGame } from './online/uploadGame';
import { useGameBuilds } from './online/useGameBuilds';
import { exportPreferences, type ShareDialogTab } from './preferences';
import type { BuildPublicationArchive } from './publication/PublicationCard';
import { PublicationSection, usePublicationGate } from './publication/PublicationSection';

interface ShareDialogProps {
  project: Project;
  /** Null for a project that isn't in the cloud. */
  cloudProjectId: string | null;
  /** Null for the tab that was shown last. */
  initialTab: ShareDialogTab | null;
  /** Names the project on this computer, wherever it comes from. */
  projectKey: string;
  onSaveProject(): Promise<unknown>;
  /** Asks whether packaging tools may get the project, if its extensions could harm the user there. */
  confirmPackaging(): Promise<boolean>;
  onClose(): void;
  automatedExporters: ExporterEntry[];
  manualExporters: ExporterEntry[];
  uploadGame: UploadGame;
  buildPublicationArchive: BuildPublicationArchive;
  /**
   * When set, being offline disables the ordinary cards too and shows the warning even without a
   * build service.
   */
  allExportersRequireOnline?: boolean;
}

/**
 * Made once, outside the component: a component type created during a render would be new each
 * time, and React would mount the icon again.
 */
const BackIcon = outlineIcon(ChevronLeft);
/**
 * The equal outer columns keep the title in the middle whatever the width of the Back button. Its
 * wrapper stays when the button is absent, or the title would move into the first column.
 */
const headingStyle: CSSProperties = {
  display: 'grid',
  gridTemplateColumns: '1fr auto 1fr',
  alignItems: 'center',
  justifyItems: 'start',
  marginTop: 8,
};

/**
 * The content is a component of its own because an error boundary catches only what fails beneath
 * it, including the hooks of the content. The boundary gets `onClose` as well, so that a failed
 * dialog can still be closed.
 */
export const ShareDialog = (props: ShareDialogProps) => (
  <ErrorBoundary
    componentTitle={t('Share dialog')}
    scope="export-and-share"
    onClose={props.onClose}
    showOnTop
  >
    <ShareDialogContent {...props} />
  </ErrorBoundary>
);

function ShareDialogContent({
  project,
  cloudProjectId,
  initialTab,
  projectKey,
  onSaveProject,
  confirmPackaging,
  onClose,
  automatedExporters,
  manualExporters,
  uploadGame,
  buildPublicationArchive,
  allExportersRequireOnline = false,
}: ShareDialogProps) {
  const hasBuilds = hasService('build');
  const preferences = usePreferences();
  // Without a build service there is no invite tab, so both `initialTab` and the preference are
  // ignored. Otherwise a null `initialTab` falls back to the stored tab.
  const [tab, setTab] = useState<ShareDialogTab>(
    hasBuilds ? (initialTab ?? preferences.get(exportPreferences.shareDialogDefaultTab)) : 'publish',
  );
  // Runs for the opening tab too, so one requested through `initialTab` also becomes the default
  // for the next time.
  useEffect(() => preferences.set(exportPreferences.shareDialogDefaultTab, tab), [preferences, tab]);
  // Kept here rather than in the publish tab's content, so a visit to the invite tab doesn't lose
  // the place.
  const [section, setSection] = useState<ExportSection | null>(null);
  // Can be set while `section` is null: the games website card leads here straight from the start.
  // Back clears this first and the section next, so from that card a single step returns to the
  // start, and from a section's exporter it takes two.
  const [subSection, setSubSection] = useState<ExportSubSection | null>(null);
  // Set by the publication section, the launcher of local exports and the online export, of which
  // the publish tab shows one at a time.
  const [isNavigationDisabled, setIsNavigationDisabled] = useState(false);
  // While true, the heading and the cards of the export sections are hidden, and the dialog stops
  // holding the focus.
  const { blocksExports } = usePublicationGate();
  const { navigateToRoute } = useContext(RouterContext);
  // Hooks can't be called conditionally, so null stands for having no game to register when there
  // is no build service.
  const registration = useGameRegistration(hasBuilds ? project : null);
  const { gameBuilds, refreshGameBuilds } = useGameBuilds(registration.game);
  const isOffline = !useOnlineStatus();
  // Covers the ordinary cards only. Highlighted ones are disabled by being offline alone, whatever
  // `allExportersRequireOnline` says.
  const isBlockedOffline = isOffline && allExportersRequireOnline;

  const isStart = !section && !subSection;
  const onlineBuildType = subSection?.onlineBuildType;
  // Automated exporters come first, so they win if a key is in both lists. With an unknown key
  // this is undefined: no launcher is shown, and the title falls back to the label of the section.
  const localExporter =
    subSection && !subSection.onlineBuildType
      ? [...automatedExporters, ...manualExporters].find(({ key }) => key === subSection.exporterKey)
      : undefined;
  // Used for what both kinds share, the name in the heading and the help page. The launcher below
  // needs `localExporter` itself, for its pipeline.
  const exporter = onlineBuildType ? onlineExporters[onlineBuildType] : localExporter;

  // Generic so that the callback gets the same type as the list: sections go to `setSection`,
  // subsections to `setSubSection`. Labels are translated here, at each render, because the
  // choices hold only message descriptors.
  const renderCards = <Choice extends ExportChoice>(choices: Choice[], onChoose: (choice: Choice) => void) =>
    choices.map((choice) => (
      <ExportSectionCard
        key={choice.id}
        id={choice.id}
        icon={<choice.Icon style={{ fontSize: 36 }} />}
        label={i18n._(choice.label)}
        description={i18n._(choice.description)}
        small={choice.small}
        highlighted={choice.highlighted}
        disabled={isNavigationDisabled || (choice.highlighted ? isOffline : isBlockedOffline)}
        onClick={() => onChoose(choice)}
      />
    ));

  return (
    <Dialog
      open
      id="export-dialog"
      title={t('Share')}
      maxWidth={hasBuilds ? 'md' : 'sm'}
      minHeight={hasBuilds ? 'lg' : undefined}
      flexColumnBody
      onRequestClose={onClose}
      cannotBeDismissed={isNavigationDisabled}
      // Windows of wallets need the keyboard.
      disableEnforceFocus={blocksExports}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={isNavigationDisabled} onClick={onClose} />,
      ]}
      secondaryActions={
        tab === 'invite'
          ? [<HelpButton key="help" helpPagePath="/collaboration/invite-collaborators" />]
          : [
              exporter && <HelpButton key="help" helpPagePath={exporter.helpPage} />,
              hasBuilds && (
                <EndsWithUser key="exports">
                  <ExportsButton
                    registration={registration}
                    disabled={isNavigationDisabled || isOffline}
                    onClose={() => void refreshGameBuilds()}
                  />
                </EndsWithUser>
              ),
            ]
      }
      fixedContent={
        <div style={{ width: hasBuilds ? 280 : 140 }}>
          <Tabs
            value={tab}
            onChange={setTab}
            options={[
              { value: 'publish', id: 'publish-tab', label: t('Publish'), disabled: isNavigationDisabled },
              ...(hasBuilds
                ? [
                    {
                      value: 'invite' as const,
                      id: 'invite-tab',
                      label: t('Invite'),
                      disabled: isNavigationDisabled,
                    },
                  ]
                : []),
            ]}
          />
        </div>
      }
    >
      {tab === 'invite' ? (
        <EndsWithUser>
          <CollaboratorsPanel cloudProjectId={cloudProjectId} />
        </EndsWithUser>
      ) : (
        <ColumnStack noMargin>
          {!blocksExports && (
            <div style={headingStyle}>
              <div>
                {!isStart && (
                  <TextButton
                    icon={<BackIcon />}
                    label={t('Back')}
                    disabled={isNavigationDisabled}
                    onClick={() => (subSection ? setSubSection(null) : setSection(null))}
                  />
                )}
              </div>
              <RowStack noMargin alignItems="center">
                {section && <section.Icon style={{ fontSize: 24 }} />}
                <Text size="block-title">
                  {i18n._(exporter?.name ?? section?.label ?? msg('Export your game'))}
                </Text>
              </RowStack>
            </div>
          )}
          {isOffline && (hasBuilds || allExportersRequireOnline) && (
            <NoticeMessage kind="warning">
              {t('You must be connected to use online export services.')}
            </NoticeMessage>
          )}
          {isStart && (
            <PublicationSection
              onClose={onClose}
              project={project}
              projectKey={projectKey}
              setBusy={setIsNavigationDisabled}
              onSaveProject={onSaveProject}
              buildArchive={buildPublicationArchive}
            />
          )}
          {isStart && hasBuilds && renderCards([gamesWebsiteSubSection], setSubSection)}
          {isStart && !blocksExports && renderCards(exportSections, setSection)}
          {section && !subSection && renderCards(getSubSections(section), setSubSection)}
          {localExporter && (
            <ExportLauncher
              project={project}
              exportPipeline={localExporter.exportPipeline}
              confirmPackaging={confirmPackaging}
              registration={registration}
              setIsNavigationDisabled={setIsNavigationDisabled}
            />
          )}
          {onlineBuildType && (
            <EndsWithUser>
              <OnlineExport
                type={onlineBuildType}
                project={project}
                projectKey={projectKey}
                onSaveProject={onSaveProject}
                uploadGame={uploadGame}
                registration={registration}
                gameBuilds={gameBuilds}
                refreshGameBuilds={refreshGameBuilds}
                setIsNavigationDisabled={setIsNavigationDisabled}
                onOpenGameDashboard={(game) => {
                  // Closed first, so that the dashboard doesn't open behind the dialog.
                  onClose();
                  navigateToRoute('games-dashboard', { 'game-id': game.id });
                }}
              />
            </EndsWithUser>
          )}
        </ColumnStack>
      )}
    </Dialog>
  );
}
