import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import { toggleCreatorPanel } from '@editor/commands/creatorPanel';
import { AskAiFormsContext } from '@editor/storage/AskAiFormsContext';
import { bundledTemplates, getBlankBundledExampleShortHeader } from '@editor/storage/bundledTemplates';
import { getCloudProjectFile } from '@editor/storage/cloud/getCloudProjectFile';
import { storagePreferences } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { browserIndexedDBStorageProviderName } from '@editor/storage/storageProviderNames';
import { UrgentAnnouncements } from '@editor/stores/announcements/UrgentAnnouncements';
import { tutorialPreferences } from '@editor/tutorials/preferences';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { usePreference } from '@foundation/preferences/usePreference';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useRef, useState } from 'react';
import { RecentGames } from './RecentGames';
import { StarterTemplateCard } from './StarterTemplateCard';

type Dimension = '2D' | '3D';

const { productName, desktopDownloadUrls, desktopAppProtocol } = ProductConfig;
const buttonsStyle = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 } as const;
/** Joins buttons of which one is always chosen. */
const switchStyle = {
  display: 'flex',
  borderRadius: 999,
  backgroundColor: 'color-mix(in srgb, var(--theme-text-default-color) 10%, transparent)',
};
const mostRecentGames = 20;

/** Games of the browser don't count: only this list leads to them. */
function leaveOutOldGames(
  files: readonly FileMetadataAndStorageProviderName[],
): FileMetadataAndStorageProviderName[] {
  const isInBrowser = ({ storageProviderName }: FileMetadataAndStorageProviderName) =>
    storageProviderName === browserIndexedDBStorageProviderName;
  const oldGames = files.filter((file) => !isInBrowser(file)).slice(mostRecentGames);
  return files.filter((file) => !oldGames.includes(file));
}

/** The dimension requested by the startup arguments, if any. */
function getRequestedDimension(): Dimension | null {
  const start = String(EditorWindow.getArguments()['start'] ?? '').toUpperCase();
  return start === '2D' || start === '3D' ? start : null;
}

/** Where users start: with the games that they worked on, or with a new one. */
export function CreateGameSection() {
  const { canOpen } = useProjectFileState();
  const { onChooseProject, onOpenRecentFile, onOpenNewProjectSetupDialog, onSelectExampleShortHeader } =
    useProjectFiles();
  const { AskAiStandAloneForm, useIsFormShown } = useContext(AskAiFormsContext);
  const isAskAiShown = useIsFormShown('home-page-create-section');
  const recentProjectFiles = usePreference(storagePreferences.recentProjectFiles);
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  const isWithoutAi = useAuthenticatedUser(isAiHidden);
  const games = [
    ...leaveOutOldGames(recentProjectFiles),
    ...(cloudProjects ?? []).filter(({ deletedAt }) => !deletedAt).map(getCloudProjectFile),
  ];
  const [requestedDimension] = useState(getRequestedDimension);
  const [dimension, setDimension] = useState<Dimension>(requestedDimension ?? '2D');
  const canLoadLessons = usePreference(tutorialPreferences.showInAppTutorialDeveloperMode);
  const newGame = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!requestedDimension) return;
    EditorWindow.removeArguments(['start']);
    newGame.current?.scrollIntoView();
  }, [requestedDimension]);

  const renderDimensionButton = (value: Dimension) => {
    const isChosen = value === dimension;
    const buttonProps = {
      id: `start-choose-${value.toLowerCase()}`,
      'aria-pressed': isChosen,
      label: value,
      onClick: () => setDimension(value),
    };
    return isChosen ? (
      <RaisedButton primary {...buttonProps} />
    ) : (
      <FlatButton noBackground {...buttonProps} />
    );
  };
  const templates = (
    <div
      style={{
        display: 'grid',
        gridTemplateColumns: 'repeat(auto-fill, minmax(min(320px, 100%), 1fr))',
        gap: 20,
        margin: '12px 0 20px',
      }}
    >
      {bundledTemplates
        .filter((template) => template.dimension === dimension)
        .map((template) => (
          <StarterTemplateCard key={template.slug} template={template} />
        ))}
    </div>
  );

  return (
    <SectionContainer title={t('Create a game')} notices={<UrgentAnnouncements />} maxWidth={980}>
      {isAskAiShown && <AskAiStandAloneForm dismissableIdentifier="home-page-create-section" />}
      {games.length > 0 && (
        <SectionRow>
          <Text size="section-title">{t('Your games')}</Text>
          <RecentGames games={games} onOpenProject={onOpenRecentFile} />
        </SectionRow>
      )}
      <SectionRow>
        <div ref={newGame} />
        <Text size="section-title">{t('New game')}</Text>
        <div style={buttonsStyle}>
          <div style={switchStyle}>
            {renderDimensionButton('2D')}
            {renderDimensionButton('3D')}
          </div>
          {isDesktop && canOpen && (
            <div style={{ display: 'flex', flexWrap: 'wrap', marginLeft: 'auto' }}>
              {!isWithoutAi && (
                <TextButton
                  id="create-game-with-ai"
                  label={<span style={{ textDecoration: 'underline' }}>{t('Connect your AI')}</span>}
                  onClick={() => toggleCreatorPanel()}
                />
              )}
              <TextButton
                edge={canLoadLessons ? undefined : 'end'}
                label={t('Open a project file')}
                onClick={onChooseProject}
              />
              {canLoadLessons && (
                <TextButton
                  id="load-local-lesson"
                  label={t('Load local lesson')}
                  onClick={async () =>
                    (
                      await import('@editor/tutorials/loadInAppTutorialFromLocalFile')
                    ).loadInAppTutorialFromLocalFile()
                  }
                />
              )}
            </div>
          )}
        </div>
        {dimension === '2D' ? (
          <>
            <Text>{t('Pick a game to start from. You can change everything after.')}</Text>
            {templates}
            <span>
              <FlatButton
                id="start-blank-2d"
                label={t('Start from a blank 2D game')}
                onClick={() => onSelectExampleShortHeader(getBlankBundledExampleShortHeader())}
              />
            </span>
          </>
        ) : isDesktop ? (
          <>
            <Text>
              {t('Pick a game to start from, or start a blank game and add 3D objects from the object list.')}
            </Text>
            {templates}
            <span>
              <FlatButton label={t('Start from a blank 3D game')} onClick={onOpenNewProjectSetupDialog} />
            </span>
          </>
        ) : (
          <>
            <Text>{t('3D games are edited in the desktop app. You can play them here.')}</Text>
            {templates}
            <DesktopAppNotice />
          </>
        )}
      </SectionRow>
    </SectionContainer>
  );
}

/** What a browser can't do. */
function DesktopAppNotice() {
  const { windows, mac } = desktopDownloadUrls;
  return (
    <Surface background="medium" style={{ padding: 16, borderRadius: 8 }}>
      <Text size="block-title">{t('3D works in the {productName} desktop app', { productName })}</Text>
      <Text>
        {t(
          'The browser editor makes 2D games. For 3D, install the desktop app: same editor, same projects, same economy blocks.',
        )}
      </Text>
      <div style={buttonsStyle}>
        <FlatButton
          id="start-download-windows"
          label={t('Download for Windows')}
          disabled={!windows}
          onClick={() => EditorWindow.openExternalURL(windows)}
        />
        <FlatButton
          id="start-download-mac"
          label={t('Download for macOS')}
          disabled={!mac}
          onClick={() => EditorWindow.openExternalURL(mac)}
        />
        <FlatButton
          label={t('Open in the app')}
          onClick={() => window.location.assign(`${desktopAppProtocol}://open`)}
        />
      </div>
      {!windows && !mac && (
        <Text color="secondary">{t('The desktop app is not available for download yet.')}</Text>
      )}
    </Surface>
  );
}
