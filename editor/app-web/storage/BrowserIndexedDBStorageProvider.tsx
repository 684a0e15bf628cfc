/*
 * Keeps projects and their autosaves in the browser's own database, and guards a project against
 * being overwritten by several tabs. Opening a project notes which saved version the tab holds; a
 * save passes that version on, and asks the user before it replaces a newer one. Autosaves are
 * stored under the id of their project, together with the version they were based on, and file
 * metadata points to them through a prefixed identifier. The two maps live in memory, so a reload
 * forgets them until a project is opened or written again.
 */
import type { Project } from '@core/library';
import { newUuid } from '@core/tables/uuid';
import { serializeChanges } from '@editor/project/serialization/serializeChanges';
import { askForCopyName } from '@editor/storage/askForCopyName';
import {
  deleteBrowserProjectAutosave,
  getBrowserProject,
  getBrowserProjectAutosave,
  getFileMetadata,
  isBrowserProjectsDatabaseAvailable,
  putBrowserProject,
  putBrowserProjectAutosave,
} from '@editor/storage/browserProjectsDatabase';
import type { FileMetadata, StorageProvider, StorageQuestions } from '@editor/storage/StorageProvider';
import { browserIndexedDBStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { AppWindow } from 'lucide-react';
import { packProject, unpackProject } from './storedProjectContent';

const BrowserIcon = outlineIcon(AppWindow);
const autosavePrefix = 'autosave:';
const defaultName = 'Untitled game';
/** In milliseconds: an autosave that closely follows a save has nothing new. */
const autosaveMargin = 5000;

/**
 * The prefix exists only in file metadata: the database functions get the plain id, so an
 * identifier has to pass through getId before it is used as a key.
 */
const isAutosave = ({ fileIdentifier }: FileMetadata): boolean => fileIdentifier.startsWith(autosavePrefix);
const getId = (file: FileMetadata): string =>
  file.fileIdentifier.slice(isAutosave(file) ? autosavePrefix.length : 0);

/** By project id: when the version that this tab opened or wrote was saved. */
const knownVersions = new Map<string, number | undefined>();

/** By project id: when this tab wrote its last autosave. Another tab may have replaced it since. */
const ownAutosaves = new Map<string, number>();

const askToReplace = ({ showConfirmation }: StorageQuestions): Promise<boolean> =>
  showConfirmation({
    level: 'warning',
    title: msg('The project was saved in another tab'),
    message: msg(
      'When you save now, what was changed there is lost. To keep both, cancel, and save your project under another name.',
    ),
    confirmButtonLabel: msg('Save anyway'),
    makeDismissButtonPrimary: true,
  });

/** Null when the user keeps what another tab has saved. */
async function saveBrowserProjectRecord(
  id: string,
  name: string,
  project: Project,
  mayReplaceNewer: () => Promise<boolean>,
): Promise<FileMetadata | null> {
  // The content is packed once, before the loop. If the user is asked and agrees later, the
  // project is saved as it was when the save began.
  const gameId = project.getProjectUuid();
  const content = await packProject(project, id);
  // Undefined for an id that this tab has neither opened nor saved, as with the new id of a copy.
  let replacedVersion = knownVersions.get(id);
  for (;;) {
    // The time is taken again on each attempt, because the user may have left the question open
    // for a while.
    const record = { ...content, id, name, gameId, updatedAt: Date.now() };
    const newer = await putBrowserProject(record, replacedVersion);
    if (!newer) {
      // Without this, the tab's next save would take its own last one for a change made elsewhere.
      knownVersions.set(id, record.updatedAt);
      return getFileMetadata(record);
    }
    if (!(await mayReplaceNewer())) return null;
    // Consent covers just the version that was found. If yet another save arrives while the
    // question is open, the next attempt finds it and asks again.
    replacedVersion = newer.updatedAt;
  }
}

export const BrowserIndexedDBStorageProvider: StorageProvider = {
  internalName: browserIndexedDBStorageProviderName,
  name: msg('This browser'),
  renderIcon: ({ size }) => <BrowserIcon fontSize={size} />,
  // Its projects are listed on the home page.
  hiddenInOpenDialog: true,
  disabled: !isBrowserProjectsDatabaseAvailable(),
  getProjectLocation: ({ projectName }) => ({ name: projectName }),
  renderNewProjectSaveAsLocationChooser: () => null,

  createOperations: ({ setDialog, closeDialog }) => ({
    async onOpen(file) {
      const id = getId(file);
      // Read for an autosave too, since its time is the fallback when the autosave has no
      // changedVersion.
      const saved = await getBrowserProject(id);
      const autosave = isAutosave(file) ? await getBrowserProjectAutosave(id) : undefined;
      const record = isAutosave(file) ? autosave : saved;
      if (!record)
        throw new Error(
          isAutosave(file)
            ? 'This autosave does not exist.'
            : 'This project is not saved in this browser anymore.',
        );
      // Another tab may have saved before the autosave was written.
      const version = autosave?.changedVersion ?? saved?.updatedAt;
      // The version is noted when the caller reports that the project was opened. Until then, a
      // failed unpacking leaves the former entry as it was.
      const onOpened = () => void knownVersions.set(id, version);
      return { content: await unpackProject(record), onOpened };
    },

    // For an opened autosave, getId drops the prefix, so the save goes into the record of the
    // project itself.
    async onSaveProject(project, file, _options, questions) {
      const name = project.getName() || file.name || defaultName;
      const saved = await saveBrowserProjectRecord(getId(file), name, project, () => askToReplace(questions));
      // When the user declined, saved is null and spreads to nothing: the caller gets its own
      // metadata back.
      return { wasSaved: saved !== null, fileMetadata: { ...file, ...saved } };
    },

    onChooseSaveProjectAsLocation: (options) =>
      askForCopyName({ setDialog, closeDialog }, options, { nameMaxLength: 100 }),

    async onSaveProjectAs(project, location, { onStartSaving, onMoveResources }) {
      const name = location?.name || project.getName() || defaultName;
      const id = newUuid();
      onStartSaving();
      // Awaited before the project is packed, so that changes made to its resources here are part
      // of the saved content.
      await onMoveResources({
        newFileMetadata: { fileIdentifier: id, name, gameId: project.getProjectUuid() },
      });
      // A new id has no version that could be replaced, so there is nothing to ask; a conflict
      // would end as not saved.
      const fileMetadata = await saveBrowserProjectRecord(id, name, project, async () => false);
      return { wasSaved: fileMetadata !== null, fileMetadata };
    },

    async onAutoSaveProject(project, file) {
      const { fileIdentifier: id } = file;
      if (isAutosave(file)) return;
      // Read before the awaits below: a save that ends in the meantime must not make this older
      // content look as if it were based on it.
      const changedVersion = knownVersions.get(id);
      // A hidden page may end at any time, and nobody minds that it is busy.
      const json = document.hidden ? undefined : await serializeChanges(project);
      // Without json, packProject serializes the project synchronously as its default argument.
      const content = await packProject(project, id, json);
      ownAutosaves.set(id, await putBrowserProjectAutosave({ ...content, id, changedVersion }));
    },
    async onRemoveAutoSave({ fileIdentifier: id }) {
      const autosave = await getBrowserProjectAutosave(id);
      // An autosave that another tab has written since has a different time, and is kept.
      if (autosave?.createdAt === ownAutosaves.get(id)) await deleteBrowserProjectAutosave(id);
    },
    async getAutoSaveCreationDate({ fileIdentifier }, onlyIfNewer) {
      const autosave = await getBrowserProjectAutosave(fileIdentifier);
      if (!autosave || !onlyIfNewer) return autosave?.createdAt ?? null;
      // From the record: another tab may have saved since the file metadata was made.
      const saved = await getBrowserProject(fileIdentifier);
      // With a save at 100000, an autosave at 104000 is ignored and one at 105001 is offered.
      // Without a saved record the answer is null.
      return saved && autosave.createdAt > saved.updatedAt + autosaveMargin ? autosave.createdAt : null;
    },
    async isAutoSaveMissingOtherSaves({ fileIdentifier: id }) {
      const changedVersion = (await getBrowserProjectAutosave(id))?.changedVersion;
      // An autosave based on version 1000 lacks other saves once the record says 2000, or is gone.
      // Without a changedVersion nothing can be told, and the answer is false.
      return changedVersion !== undefined && changedVersion !== (await getBrowserProject(id))?.updatedAt;
    },
    onGetAutoSave: async (file) => ({ ...file, fileIdentifier: autosavePrefix + file.fileIdentifier }),

    getOpenErrorMessage: () =>
      msg(
        "This project could not be opened from this browser's storage. It may have been removed when the browser data was cleared.",
      ),
    getWriteErrorMessage: () =>
      msg(
        'The project could not be saved in this browser. The browser storage may be full or blocked (private window). Download a copy to keep your work.',
      ),
  }),
};
