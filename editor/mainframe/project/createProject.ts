import type { Project } from '@core/library';
import type { Json, JsonRecord } from '@core/serialization/json';
import { quietComment, quietLightComment } from '@core/tables/quietComments';
import { becomeNewGame } from '@editor/platform/projectGame';
import {
  createNewEmptyProject,
  createNewProjectFromExample,
  type NewProjectSetup,
  type NewProjectSource,
} from '@editor/storage/newProjectSources';
import { insertRecentProjectFile } from '@editor/storage/preferences';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { untilAborted } from '@foundation/async/untilAborted';
import { msg } from '@foundation/i18n';
import { hasService, isOwnServer } from '@foundation/services/serviceUrls';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { builtInThemes } from '@ui/themes/builtInThemes';
import { themePreferences } from '@ui/themes/preferences';
import { openLayout, openTab } from '../navigation/openProjectItems';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';
import { type OpenWork, saveBeforeLeaving } from './closeProject';
import { fetchProjectResources } from './fetchProjectResources';
import { loadFromProject, type ProjectPlace, unserializeProject } from './loadProject';
import { whileOpening } from './openProject';
import { registerNewGame } from './registerNewGame';
import { setUpGame } from './setUpGame';
import { trustCopy } from './trustedProjects';

export interface CreatedProject {
  /** Null if nothing was created; the user has been informed. */
  createdProject: Project | null;
}

/** Null when there is nothing to start from, which the user has been told then. The user can give it up. */
type GetSource = (signal: AbortSignal) => NewProjectSource | Promise<NewProjectSource | null>;

interface CreationOptions {
  openAllScenes?: boolean;
  /** What was open when it was asked for, if that was a while ago. */
  replacedProject?: Project | null;
}

export const createEmptyProject = (frame: Frame, setup: NewProjectSetup): Promise<CreatedProject> =>
  createProject(frame, () => createNewEmptyProject(setup), setup);

export const createProjectFromExample = (
  frame: Frame,
  source: Parameters<typeof createNewProjectFromExample>[0],
  options?: CreationOptions,
): Promise<CreatedProject> =>
  createProject(frame, () => createNewProjectFromExample(source), source.newProjectSetup, options);

/**
 * Creates a new game from a source, saves it and opens it. The project that is open stays open until the new one is
 * saved, so nothing is lost when that fails.
 */
export async function createProject(
  frame: Frame,
  getSource: GetSource,
  setup: NewProjectSetup,
  options: CreationOptions = {},
): Promise<CreatedProject> {
  const createdProject = await whileOpening(frame, async () => {
    const { replacedProject } = options;
    const work = await saveBeforeLeaving(frame, { replacedProject });
    return work && createAndOpen(frame, getSource, setup, options, work);
  });
  return { createdProject: createdProject ?? null };
}

async function createAndOpen(
  frame: Frame,
  getSource: GetSource,
  setup: NewProjectSetup,
  { openAllScenes = false }: CreationOptions,
  work: OpenWork,
): Promise<Project | null> {
  const { store, getServices } = frame;
  let project: Project | null = null;
  let isSaved = false;
  const message = msg('Creating the game...');
  const cancellation = new AbortController();
  const { signal } = cancellation;
  store.update({ loader: { message, onCancel: () => cancellation.abort() } });
  const loading = loadSource(frame, getSource, signal);
  try {
    const loaded = await untilAborted(loading, signal);
    if (!loaded) return null;
    store.update({ loader: { message } });
    const { source } = loaded;
    ({ project } = loaded);
    const { storageProvider, fileMetadata } = source;
    if (storageProvider && fileMetadata)
      await fetchProjectResources(frame, project, { storageProvider, fileMetadata });
    const sourceGameId = project.getProjectUuid();
    makeNewGame(project, setup, source);
    const place = await saveNewProject(frame, project, setup, source);
    if (!place) return null;
    isSaved = true;
    // Any other URL can lead to anyone's project. A bought template, which the page has loaded, is its seller's.
    const url = source.fileMetadata?.fileIdentifier;
    if (!url || isOwnServer(url)) trustCopy(frame, null, place.fileMetadata);
    usageAnalytics.reportUsage('project-created', {
      ...source.analyticsMetadata,
      projectUuid: project.getProjectUuid(),
    });
    const registration = registerNewGame(frame, project, setup.storageProvider);
    if (!(await loadFromProject(frame, project, place, work))) return null;
    if (openAllScenes) openScenes(frame, project);
    if (setup.forceOpenAskAiEditor) openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' });
    store.update({ openedDialog: null });
    // Its own game must be there first. The user may have opened another project meanwhile.
    const newGame = project;
    void registration.then(() => {
      if (store.getState().currentProject === newGame && !source.project)
        setUpGame(frame, newGame, sourceGameId);
    });
    return project;
  } catch (error) {
    if (signal.aborted) {
      void loading.then((late) => late?.project.delete()).catch(() => {});
      return null;
    }
    console.error('Unable to create the project:', error);
    store.update({ loader: null });
    const title = msg('Unable to create the project');
    const message = getServices()
      .variant.getStorageProviderOperations(setup.storageProvider)
      .getWriteErrorMessage?.(error as Error);
    await getServices().dialogs.showAlert(
      message
        ? { title, message }
        : failureAlert(
            title,
            error,
            msg(
              'An error occurred when opening or saving the project. Try again later or choose another location to save the project to.',
            ),
          ),
    );
    return null;
  } finally {
    store.update({ loader: null });
    if (!isSaved) project?.delete();
  }
}

/** Those of the starter games are made for dark event sheets. */
function lightenComments(data: Json): void {
  if (typeof data !== 'object' || data === null) return;
  const { backgroundColor, textColor } = data as JsonRecord;
  if (backgroundColor === quietComment.backgroundColor && textColor === quietComment.textColor)
    Object.assign(data, quietLightComment);
  for (const value of Object.values(data)) lightenComments(value);
}

async function loadSource(
  frame: Frame,
  getSource: GetSource,
  signal: AbortSignal,
): Promise<{ source: NewProjectSource; project: Project } | null> {
  const source = await getSource(signal);
  return source && { source, project: source.project ?? (await readProject(frame, source)) };
}

/** Reads the project of a template. */
async function readProject(
  frame: Frame,
  { storageProvider, fileMetadata }: NewProjectSource,
): Promise<Project> {
  const { onOpen } =
    (storageProvider && frame.getServices().variant.getStorageProviderOperations(storageProvider)) ?? {};
  if (!storageProvider || !fileMetadata || !onOpen)
    throw new Error('Neither a project nor a file metadata to load was provided for the new project');
  const { content } = await onOpen(fileMetadata);
  const theme = builtInThemes.get(frame.getServices().preferences.get(themePreferences.themeName));
  if (theme?.varnothTheme.palette.type === 'light') lightenComments(content as JsonRecord);
  const element = new vn.SerializerElement(content as JsonRecord);
  try {
    return unserializeProject(element);
  } finally {
    element.delete();
  }
}

/** A new identity, whatever it was created from. */
function makeNewGame(project: Project, setup: NewProjectSetup, { templateSlug }: NewProjectSource): void {
  becomeNewGame(project);
  project.setVersion('1.0.0');
  project.getAuthorIds().clear();
  project.setAuthor('');
  project.setUseDeprecatedZeroAsDefaultStringVariable(false);
  if (setup.width && setup.height) project.setGameResolutionSize(setup.width, setup.height);
  if (setup.orientation) project.setOrientation(setup.orientation);
  if (setup.optimizeForPixelArt) {
    project.setPixelsRounding(true);
    project.setScaleMode('nearest');
  }
  if (setup.projectName) project.setName(setup.projectName);
  if (!hasService('usage')) {
    project.getLoadingScreen().showVarnothLogoDuringLoadingScreen(false);
    project.getWatermark().showVarnothWatermark(false);
  }
  if (templateSlug) project.setTemplateSlug(templateSlug);
}

/** Null if the provider didn't save it. What isn't stored yet stays where its template is. */
async function saveNewProject(
  { getServices }: Frame,
  project: Project,
  { storageProvider, saveAsLocation }: NewProjectSetup,
  source: NewProjectSource,
): Promise<ProjectPlace | null> {
  const { variant, authenticatedUser, preferences, ensureResourcesAreMoved } = getServices();
  const oldStorageProvider = source.storageProvider;
  const oldStorageProviderOperations =
    oldStorageProvider && variant.getStorageProviderOperations(oldStorageProvider);
  const operations = variant.getStorageProviderOperations(storageProvider);
  if (!operations.onSaveProjectAs)
    return {
      storageProvider: oldStorageProvider ?? storageProvider,
      fileMetadata: source.fileMetadata && {
        ...source.fileMetadata,
        gameId: project.getProjectUuid(),
        name: project.getName(),
      },
    };

  const { wasSaved, fileMetadata } = await operations.onSaveProjectAs(project, saveAsLocation, {
    mustBeFree: true,
    onStartSaving: () => console.info('Start saving as the new project...'),
    async onMoveResources({ newFileMetadata }) {
      if (!oldStorageProvider || !oldStorageProviderOperations || !source.fileMetadata) {
        console.info(
          'No storage provider set or no previous FileMetadata (probably creating a blank project) - skipping resources copy.',
        );
        return;
      }
      console.info('Start moving resources to the new project...');
      await ensureResourcesAreMoved({
        project,
        authenticatedUser,
        newFileMetadata,
        newStorageProvider: storageProvider,
        newStorageProviderOperations: operations,
        oldFileMetadata: source.fileMetadata,
        oldStorageProvider,
        oldStorageProviderOperations,
      });
    },
  });
  if (!wasSaved || !fileMetadata) return null;
  const storageProviderName = storageProvider.internalName;
  insertRecentProjectFile(preferences, { fileMetadata, storageProviderName });
  if (storageProviderName === localFileStorageProviderName)
    preferences.set(framePreferences.hasProjectOpened, true);
  return { storageProvider, fileMetadata };
}

/** The first one stays in front. */
function openScenes(frame: Frame, project: Project): void {
  const names = project.layouts.map((scene) => scene.getName());
  for (const name of [...names, ...names.slice(0, 1)]) openLayout(frame, name);
}
