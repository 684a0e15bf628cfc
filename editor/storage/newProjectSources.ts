/** What a new game can start from, and what the user wants it to be. */
import type { Project } from '@core/library';
import type { ExampleShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { getExample } from './exampleLibrary';
import type { FileMetadata, SaveAsLocation, StorageProvider } from './StorageProvider';
import { UrlStorageProvider } from './UrlStorageProvider';

export interface NewProjectSetup {
  projectName?: string;
  storageProvider: StorageProvider;
  saveAsLocation: SaveAsLocation | null;
  /** Absent, the project keeps what its source has. */
  width?: number;
  height?: number;
  orientation?: string;
  optimizeForPixelArt?: boolean;
  /** Who asked for it: "default", "in-app-tutorial", "course-chapter", "ai-agent-request", "mcp". */
  creationSource: string;
  forceOpenAskAiEditor?: boolean;
  /** In place of the example's own. */
  projectFileUrl?: string;
}

export interface NewProjectSource {
  /** Or else it is read from where the provider finds the file. */
  project: Project | null;
  storageProvider: StorageProvider | null;
  fileMetadata: FileMetadata | null;
  /** Called once the project is created. */
  analyticsMetadata: {
    exampleUrl: string;
    exampleSlug: string;
    creationSource: string;
    exampleCompositeSlug: string;
  };
  templateSlug?: string;
}

const slugPrefixes: Record<string, string> = {
  'ai-agent-request': 'ai-',
  mcp: 'mcp-',
  'course-chapter': 'course-',
  'in-app-tutorial': 'in-app-tutorial-',
};

const getExampleCompositeSlug = (slug: string, creationSource: string): string =>
  (slugPrefixes[creationSource] ?? '') + slug;

const describeSource = (exampleUrl: string, exampleSlug: string, creationSource: string) => ({
  exampleUrl,
  exampleSlug,
  creationSource,
  exampleCompositeSlug: getExampleCompositeSlug(exampleSlug, creationSource),
});

export const createNewEmptyProject = ({ creationSource }: { creationSource: string }): NewProjectSource => ({
  project: vn.ProjectHelper.createNewVNRTProject(),
  storageProvider: null,
  fileMetadata: null,
  analyticsMetadata: describeSource('', 'empty-project', creationSource),
});

const createNewProjectSourceFromUrl = (
  projectUrl: string,
  templateSlug: string,
  analyticsMetadata: NewProjectSource['analyticsMetadata'],
): NewProjectSource => ({
  project: null,
  storageProvider: UrlStorageProvider,
  fileMetadata: { fileIdentifier: projectUrl },
  analyticsMetadata,
  templateSlug,
});

export const tellExampleFailure = (rawError: unknown): void =>
  showErrorBox({
    message: t('Unable to fetch the example.'),
    rawError,
    errorId: 'local-example-load-error',
  });

/** Null when the example can't be loaded, which the user has been told then. */
export async function createNewProjectFromExample({
  exampleShortHeader,
  newProjectSetup: { projectFileUrl, creationSource },
}: {
  exampleShortHeader: ExampleShortHeader;
  newProjectSetup: NewProjectSetup;
}): Promise<NewProjectSource | null> {
  const { slug } = exampleShortHeader;
  let exampleUrl: string;
  try {
    exampleUrl = (await getExample(exampleShortHeader)).projectFileUrl;
  } catch (rawError) {
    tellExampleFailure(rawError);
    return null;
  }
  return createNewProjectSourceFromUrl(
    projectFileUrl ?? exampleUrl,
    slug,
    describeSource(exampleUrl, slug, creationSource),
  );
}

/** The source for lessons in the editor, and for tutorials. */
export const createNewProjectFromTutorialTemplate = (url: string, id: string): NewProjectSource =>
  createNewProjectSourceFromUrl(url, id, describeSource(url, id, 'in-app-tutorial'));

export const createNewProjectFromCourseChapterTemplate = (url: string, chapterId: string): NewProjectSource =>
  createNewProjectSourceFromUrl(url, chapterId, describeSource(url, chapterId, 'course-chapter'));

export const createNewProjectFromPrivateGameTemplate = (url: string, id: string): NewProjectSource =>
  createNewProjectSourceFromUrl(url, id, describeSource(url, id, 'default'));
