import type { ProjectSnapshot } from '@app/channels';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import { newChatKey, useAiChats } from '@editor/ai/AiChats';
import { addToDraft } from '@editor/ai/operations/aiRequestStorage';
import { returnToChat } from '@editor/ai/operations/leaveProject';
import { closeCreatorPanel } from '@editor/commands/creatorPanel';
import { hasUnappliedChanges, subscribeToEdits } from '@editor/project/edits/edit';
import { whileUsingProject } from '@editor/project/projectUses';
import { serializeInSlices } from '@editor/project/serialization/serializeInSlices';
import { removeRecentProjectFile } from '@editor/storage/preferences';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { optionalRequire } from '@foundation/optionalRequire';
import { usePreference } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { leaveRoomForPanel } from '@foundation/window/pageWidth';
import { describeTheme } from '@ui/themes/describeTheme';
import { themePreferences } from '@ui/themes/preferences';
import { useEffect } from 'react';
import { launchPreviewWithOptions } from '../previews/launchPreview';
import { isChangedSince, noteOpenWork, type OpenWork } from '../project/closeProject';
import { openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { isProjectTrusted } from '../project/trustedProjects';
import type { Frame } from '../state/Frame';

const channels = optionalRequire('channels');

async function takeSnapshot(
  frame: Frame,
  { project, changesCount, fileMetadata }: OpenWork,
  isKnown: boolean,
): Promise<ProjectSnapshot> {
  if (!project) return { project: null, file: null };
  const { internalName } = frame.getServices().variant.getStorageProvider();
  const file = (internalName === localFileStorageProviderName && fileMetadata?.fileIdentifier) || null;
  const state = { file, hasUnsavedChanges: changesCount > 0 };
  if (isKnown) return { ...state, project: null, isKnown };
  return { ...state, project: await whileUsingProject(project, serializeInSlices(project)) };
}

/** Each change by the panel is a file of its own: of these, the list of recent games only keeps the latest. */
function forgetReplacedCopy({ getServices }: Frame, fileMetadata: FileMetadata): void {
  if (!/[\\/]revision-[\da-f]{8}-[\da-f]{3}\.json$/.test(fileMetadata.fileIdentifier)) return;
  const storageProviderName = localFileStorageProviderName;
  removeRecentProjectFile(getServices().preferences, { fileMetadata, storageProviderName });
}

/** What the AI creator panel, which is docked beside the editor, needs from it. */
export function useCreatorPanel(frame: Frame): void {
  const chats = useAiChats();
  const themeName = usePreference(themePreferences.themeName);
  useEffect(() => {
    const sendTheme = (): void => channels?.send('kelvaro-chat-theme', describeTheme(themeName));
    sendTheme();
    // A panel that opens gets its width first.
    return channels?.on('kelvaro-chat-width', sendTheme);
  }, [themeName]);

  const isWithoutAi = useAuthenticatedUser(isAiHidden);
  useEffect(() => {
    // Somebody else has left it open.
    if (isWithoutAi) void closeCreatorPanel();
  }, [isWithoutAi]);

  const project = useStoreValue(frame.store, ({ currentProject }) => currentProject);
  useEffect(() => channels?.send('kelvaro-chat-project'), [project]);

  useEffect(() => {
    let told: boolean | undefined;
    const tell = (): void => {
      const isTrusted = isProjectTrusted(frame);
      if (isTrusted !== told) channels?.send('project-trust', isTrusted);
      told = isTrusted;
    };
    tell();
    const stops = [frame.store.subscribe(tell), frame.getServices().preferences.subscribe(tell)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [frame]);

  useEffect(() => {
    if (!channels) return;
    // Opening a project can ask about unsaved changes first.
    let opening: Promise<unknown> = Promise.resolve();
    /** What the panel has seen last, which is what it edits. */
    let seenWork: OpenWork | undefined;
    let lastRequest = '';
    /** The request whose answer has the project as it is now. */
    let upToDateRequest: string | null = null;
    const stops = [
      subscribeToEdits(() => {
        upToDateRequest = null;
      }),
      channels.on('kelvaro-chat-width', leaveRoomForPanel),
      channels.on('kelvaro-chat-play', async () => {
        // A 3D scene that was just opened starts a preview of its own, and a second one would be refused.
        await frame.store.waitFor(({ loadingPreview }) => !loadingPreview);
        await launchPreviewWithOptions(frame);
      }),
      channels.on('kelvaro-chat-wish', (text) => {
        // The home page has a field for new games only.
        const { selectedAiRequestId } = chats.store.getState();
        const hasProject = frame.store.getState().currentProject !== null;
        addToDraft(chats, (hasProject && selectedAiRequestId) || newChatKey, text);
      }),
      channels.on('kelvaro-chat-open', (fileIdentifier, kind) => {
        const file = { fileMetadata: { fileIdentifier }, storageProviderName: localFileStorageProviderName };
        // All versions of a game are trusted alike.
        const copyOf = kind === 'new game' ? null : (seenWork?.fileMetadata ?? null);
        const copiedWork = kind === 'copy' ? seenWork : undefined;
        const options = { copyOf, copiedWork, replacedProject: seenWork?.project ?? null };
        const { selectedAiRequestId } = chats.store.getState();
        opening = frame.store
          .waitFor(({ isOpeningProject }) => !isOpeningProject)
          .then(() => openFromFileMetadataWithStorageProvider(frame, file, options))
          .then((project) => {
            if (!project) return;
            if (kind === 'copy' && copyOf) forgetReplacedCopy(frame, copyOf);
            if (kind !== 'new game') returnToChat(chats, selectedAiRequestId, project);
          })
          .catch((error) => console.error('Unable to open the project of the creator panel:', error));
      }),
      channels.on('kelvaro-chat-request', async (id, knownId) => {
        lastRequest = id;
        await opening;
        let snapshot: ProjectSnapshot;
        do {
          await frame.store.waitFor(({ hasStartedUp, loader }) => hasStartedUp && !loader);
          // The panel asks again only after it has given up.
          if (id !== lastRequest) return;
          if (hasUnappliedChanges()) return channels.invoke('kelvaro-chat-snapshot', id, null);
          const work = noteOpenWork(frame);
          const isKnown =
            knownId !== null &&
            knownId === upToDateRequest &&
            work.project === seenWork?.project &&
            work.fileMetadata === seenWork.fileMetadata;
          upToDateRequest = id;
          seenWork = work;
          snapshot = await takeSnapshot(frame, work, isKnown);
          // A copy that the panel makes of it has what the user has done meanwhile, too.
        } while (isChangedSince(frame, seenWork));
        return channels.invoke('kelvaro-chat-snapshot', id, snapshot);
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [frame, chats]);
}
