import type { Project } from '@core/library';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { i18n, msg, t } from '@foundation/i18n';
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
import { type CSSProperties, useState } from 'react';
import type { ExporterEntry } from './exporters';
import { ExportLauncher } from './internal/ExportLauncher';
import { ExportSectionCard } from './internal/ExportSectionCard';
import {
  type ExportChoice,
  type ExportSection,
  type ExportSubSection,
  exportSections,
} from './internal/exportSections';
import type { BuildPublicationArchive } from './publication/PublicationCard';
import { PublicationSection, usePublicationGate } from './publication/PublicationSection';

interface ShareDialogProps {
  project: Project;
  onSaveProject(): Promise<unknown>;
  buildPublicationArchive: BuildPublicationArchive;
  onClose(): void;
  automatedExporters: ExporterEntry[];
  manualExporters: ExporterEntry[];
  allExportersRequireOnline?: boolean;
}

const BackIcon = outlineIcon(ChevronLeft);
const headingStyle: CSSProperties = {
  display: 'grid',
  gridTemplateColumns: '1fr auto 1fr',
  alignItems: 'center',
  justifyItems: 'start',
  marginTop: 8,
};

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
  onSaveProject,
  buildPublicationArchive,
  onClose,
  automatedExporters,
  manualExporters,
  allExportersRequireOnline = false,
}: ShareDialogProps) {
  const [section, setSection] = useState<ExportSection | null>(null);
  const [subSection, setSubSection] = useState<ExportSubSection | null>(null);
  const [isNavigationDisabled, setIsNavigationDisabled] = useState(false);
  const { asksForSignIn, blocksExports } = usePublicationGate();
  const isBlockedOffline = !useOnlineStatus() && allExportersRequireOnline;
  const exporter = [...automatedExporters, ...manualExporters].find(
    ({ key }) => key === subSection?.exporterKey,
  );

  const renderCards = <Choice extends ExportChoice>(choices: Choice[], onChoose: (choice: Choice) => void) =>
    choices.map((choice) => (
      <ExportSectionCard
        key={choice.id}
        id={choice.id}
        icon={<choice.Icon style={{ fontSize: 36 }} />}
        label={i18n._(choice.label)}
        description={i18n._(choice.description)}
        small={choice.small}
        disabled={isBlockedOffline || isNavigationDisabled}
        onClick={() => onChoose(choice)}
      />
    ));

  return (
    <Dialog
      open
      id="export-dialog"
      title={t('Share')}
      maxWidth="sm"
      flexColumnBody
      onRequestClose={onClose}
      cannotBeDismissed={isNavigationDisabled}
      // Windows of wallets need the keyboard.
      disableEnforceFocus={asksForSignIn}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={isNavigationDisabled} onClick={onClose} />,
      ]}
      secondaryActions={[exporter && <HelpButton key="help" helpPagePath={exporter.helpPage} />]}
      fixedContent={
        <div style={{ width: 140 }}>
          <Tabs
            value="publish"
            onChange={() => {}}
            options={[{ value: 'publish', id: 'publish-tab', label: t('Publish') }]}
          />
        </div>
      }
    >
      <ColumnStack noMargin>
        {!blocksExports && (
          <div style={headingStyle}>
            <div>
              {section && (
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
        {isBlockedOffline && (
          <NoticeMessage kind="warning">
            {t('You must be connected to use online export services.')}
          </NoticeMessage>
        )}
        {!section && (
          <PublicationSection
            onClose={onClose}
            project={project}
            setBusy={setIsNavigationDisabled}
            onSaveProject={onSaveProject}
            buildArchive={buildPublicationArchive}
          />
        )}
        {!section && !blocksExports && renderCards(exportSections, setSection)}
        {section && !subSection && renderCards(section.subSections, setSubSection)}
        {exporter && (
          <ExportLauncher
            project={project}
            exportPipeline={exporter.exportPipeline}
            setIsNavigationDisabled={setIsNavigationDisabled}
          />
        )}
      </ColumnStack>
    </Dialog>
  );
}
