/*
 * Lets the user publish the open project to the platform's website and shows how that goes. A
 * click runs publish, which checks the project's properties and then hands publishGame callbacks
 * for the status, the question to the user, the saving and the archive. The status text doubles as
 * the button's label and its lock, so a second publish can't start from the card while one runs.
 * The address of the page comes from the publish that has just ended, or else from what the
 * platform answers for the project's game id.
 */
import type { Project } from '@core/library';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { getGamePageUrl } from '@editor/platform/launch/launchpad';
import { isSessionEnded, type PlatformApiClient } from '@editor/platform/PlatformApiClient';
import { isPlatformGameId } from '@editor/platform/platformNames';
import { endPlatformSession, getPlatformSession } from '@editor/platform/platformSession';
import { getProjectGame } from '@editor/platform/projectGame';
import { displayProjectErrorsBox, getProjectPropertiesErrors } from '@editor/project/gamePropertiesChecks';
import { whileUsingProject } from '@editor/project/projectUses';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { getFailureText } from '@foundation/services/WebApiError';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Surface } from '@ui/layout/Surface';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import type { ExportPipelineContext, ExportStep, RunOptions } from '../ExportPipeline';
import { UnsavedChangesNotice } from '../internal/UnsavedChangesNotice';
import { usePublicationQuestion } from './publishedGames';
import { getWebsiteHost, isGamePublished, publishGame } from './publishGame';

/** Exports the game for the web. Each variant has its own way. */
export type BuildPublicationArchive = (
  context: ExportPipelineContext<null>,
  options: RunOptions,
) => Promise<Blob>;

/**
 * Keyed by the step names that the pipeline reports through onStep. The lookup there asserts that
 * a text exists, so a step that a build can report needs an entry here.
 */
const stepTexts: Partial<Record<ExportStep, MessageDescriptor>> = {
  export: msg('Building the web game…'),
  'resources-download': msg('Collecting assets…'),
  compress: msg('Packing the game…'),
};

export interface PublicationCardProps {
  api: PlatformApiClient;
  project: Project;
  /**
   * The games published from this computer are remembered under this key, which decides whether
   * the user is asked before a game is replaced.
   */
  projectKey: string;
  /**
   * Gets true once the property checks have passed, and false when the attempt ends in whatever
   * way.
   */
  setBusy(isBusy: boolean): void;
  /**
   * A falsy result counts as not saved: publishGame then stops before it builds the archive.
   */
  onSaveProject(): Promise<unknown>;
  buildArchive: BuildPublicationArchive;
}

/** Publishes the game on the games platform, where everybody with the link can play it. */
export function PublicationCard({
  api,
  project,
  projectKey,
  setBusy,
  onSaveProject,
  buildArchive,
}: PublicationCardProps) {
  const { ensureLoadSucceeded } = useContext(EventsFunctionsExtensionsContext);
  const { showConfirmation } = useAlertDialogs();
  const mayPublish = usePublicationQuestion(projectKey);
  // Empty means that nothing is being published. Any other text disables the publish button and
  // becomes its label.
  const [status, setStatus] = useState('');
  const [error, setError] = useState('');
  const [isCopied, setIsCopied] = useState(false);
  const isMounted = useIsMounted();

  // Read anew at each render, so an id that publishGame writes into the project becomes a new
  // dependency of the load below.
  const { gameId } = getProjectGame(project);
  // Usually, it fails: the game has no page yet.
  const { value: publication } = useLoaded(
    async () => (isPlatformGameId(gameId) ? api.getPublication(gameId) : null),
    [api, gameId],
  );
  // Wins over the loaded publication, because that load may have run before the game had a page.
  const [published, setPublished] = useState('');
  const website = published || (publication?.website ?? '');

  const publish = async () => {
    // Nothing has been changed yet at this point, so returning leaves no busy state or status to
    // undo.
    if (!displayProjectErrorsBox(i18n, getProjectPropertiesErrors(i18n, project))) return;
    setError('');
    setIsCopied(false);
    setBusy(true);
    // Taken before the first await, so that the catch block ends the session this attempt began
    // with, not one that started in the meantime.
    const session = getPlatformSession(api.baseUrl);
    try {
      const publishing = publishGame({
        api,
        project,
        onStatus: setStatus,
        // Only the card can say whether the game is live, so it adds that to the question. If the
        // platform fails to tell, isGamePublished answers true, and the user is asked rather than
        // surprised.
        mayPublishAs: async ({ id, name }) =>
          mayPublish({ id, name, url: getGamePageUrl(id), isLive: await isGamePublished(api, id) }),
        onSaveProject,
        buildArchive: () =>
          buildArchive(
            { project, i18n, exportState: null, showConfirmation, updateStepProgress() {} },
            {
              ensureLoadSucceeded,
              // Only the names of the steps reach the user. Their progress is dropped by the empty
              // updateStepProgress above.
              onStep: (step) => setStatus(i18n._(stepTexts[step]!)),
            },
          ),
      });
      const url = await whileUsingProject(project, publishing);
      // A null result means that the user declined to replace the game. That is no error, so the
      // card keeps the address it had.
      if (url) setPublished(url);
    } catch (failure) {
      console.error('Unable to publish the game:', failure);
      // Other failures, such as a broken connection or a wrong wallet, leave the user signed in.
      if (session && isSessionEnded(failure)) endPlatformSession(session);
      const message = getFailureText(failure) || t('Publishing failed. Check your connection.');
      // Another project may be open by now.
      if (isMounted.current) setError(message);
      else showErrorBox({ message, errorId: 'publication-error', doNotReport: true });
    } finally {
      // Runs after success, refusal and failure alike. Without it, the button would stay disabled
      // with the last status as its label.
      setBusy(false);
      setStatus('');
    }
  };

  // When the clipboard refuses, the user can still copy by hand, since the address above allows
  // selection.
  const copy = () =>
    copyTextToSystemClipboard(website).then(
      () => setIsCopied(true),
      () => setError(t('Select and copy the game address above.')),
    );

  return (
    <Surface background="medium" style={{ padding: 16, borderRadius: 8 }}>
      <ColumnStack noMargin>
        <Text noMargin size="sub-title">
          {getWebsiteHost()}
        </Text>
        <Text noMargin color="secondary">
          {t('Anyone with the link can play. Publishing again updates the same page. No token is created.')}
        </Text>
        {website && (
          <Text noMargin allowSelection style={{ overflowWrap: 'anywhere' }}>
            {website}
          </Text>
        )}
        <UnsavedChangesNotice onSaveProject={onSaveProject} />
        <ResponsiveRowStack noMargin alignItems="center">
          <RaisedButton
            primary
            id="publish-kelvaro"
            label={status || (website ? t('Publish update') : t('Publish game'))}
            disabled={status !== ''}
            onClick={() => publish()}
          />
          {website && (
            <>
              <FlatButton label={t('Play')} onClick={() => EditorWindow.openExternalURL(website)} />
              <FlatButton label={isCopied ? t('Copied') : t('Copy link')} onClick={() => copy()} />
            </>
          )}
        </ResponsiveRowStack>
        {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
      </ColumnStack>
    </Surface>
  );
}
