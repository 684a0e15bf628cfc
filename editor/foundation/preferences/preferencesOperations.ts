import { setLanguageOnDocument } from '../browser/pageLanguage';
import { getAppVersion } from '../version';
import { getTrustKey } from './getTrustKey';
import type { PreferencesOverrides } from './LayeredPreferences';
import type {
  EditorMosaicNode,
  FileMetadata,
  FileMetadataAndStorageProviderName,
  InAppTutorialProgress,
  PreferencesValues,
  ProjectEditorState,
  ProjectTrust,
} from './PreferencesValues';
import { type Preference, readPreference } from './preference';
import { readProjectEditorState } from './projectEditorState';

interface Store {
  getValues(): PreferencesValues;
  update(changes: Partial<PreferencesValues> | Record<string, unknown>): void;
  setOverrides(overrides: PreferencesOverrides | null): void;
}

/** Values that are only changed through operations of their own. */
const keysWithoutSetter = [
  'language',
  'hiddenAlertMessages',
  'hiddenTutorialHints',
  'hiddenAnnouncements',
  'hiddenAskAiStandAloneForms',
  'lastLaunchedVersion',
  'projectLastUsedPaths',
  'defaultEditorMosaicNodes',
  'recentProjectFiles',
  'userShortcutMap',
  'inAppTutorialsProgress',
  'editorStateByProject',
  'automaticallyApplyAiRequestEditsByProjectId',
  'trustedProjects',
] as const satisfies (keyof PreferencesValues)[];

const keysWithGetter = [
  'newObjectDialogDefaultTab',
  'newEffectDialogDefaultTab',
  'shareDialogDefaultTab',
] as const satisfies (keyof PreferencesValues)[];

type KeyWithSetter = Exclude<keyof PreferencesValues, (typeof keysWithoutSetter)[number]>;

/** `setThemeName(name)` and so on: one setter for each value. */
type Setters = {
  [Key in KeyWithSetter as `set${Capitalize<Key>}`]: (value: PreferencesValues[Key]) => void;
};

type Getters = {
  [Key in (typeof keysWithGetter)[number] as `get${Capitalize<Key>}`]: () => PreferencesValues[Key];
};

const capitalize = (text: string): string => text[0]!.toUpperCase() + text.slice(1);

function makeAccessors({ getValues, update }: Store): Setters & Getters {
  const keys = Object.keys(getValues()) as (keyof PreferencesValues)[];
  const withoutSetter: readonly string[] = keysWithoutSetter;
  const setters = keys
    .filter((key) => !withoutSetter.includes(key))
    .map((key) => [`set${capitalize(key)}`, (value: unknown) => update({ [key]: value })]);
  const getters = keysWithGetter.map((key) => [`get${capitalize(key)}`, () => getValues()[key]]);
  return Object.fromEntries([...setters, ...getters]);
}

const isSameFile = (a: FileMetadataAndStorageProviderName, b: FileMetadataAndStorageProviderName): boolean =>
  a.fileMetadata.fileIdentifier === b.fileMetadata.fileIdentifier;

interface TutorialProgressKey {
  tutorialId: string;
  userId?: string | null;
}

/** The operations on the preferences. Their identity is stable for the lifetime of the store. */
export function makePreferencesOperations(store: Store) {
  const { getValues, update } = store;

  const hide =
    (
      key:
        | 'hiddenAlertMessages'
        | 'hiddenTutorialHints'
        | 'hiddenAnnouncements'
        | 'hiddenAskAiStandAloneForms',
    ) =>
    (identifier: string, show: boolean): void =>
      update({ [key]: { ...getValues()[key], [identifier]: !show } });

  return {
    ...makeAccessors(store),

    get: <Value>(preference: Preference<Value>): Value => readPreference(getValues(), preference),
    set: <Value>({ name }: Preference<Value>, value: Value): void => update({ [name]: value }),

    setMultipleValues: (values: Partial<PreferencesValues>): void => update(values),

    /** What the open project sets: it covers the user's own preferences until null is passed, and isn't stored. */
    setProjectOverrides: store.setOverrides,

    /** The interface is only available in English: any other choice is ignored. */
    setLanguage(_code: string): void {
      setLanguageOnDocument('en');
      update({ language: 'en' });
    },

    showAlertMessage: hide('hiddenAlertMessages'),
    showTutorialHint: hide('hiddenTutorialHints'),
    showAnnouncement: hide('hiddenAnnouncements'),
    showAskAiStandAloneForm: hide('hiddenAskAiStandAloneForms'),
    showAllAlertMessages: (): void => update({ hiddenAlertMessages: {} }),
    showAllTutorialHints: (): void => update({ hiddenTutorialHints: {} }),
    showAllAnnouncements: (): void => update({ hiddenAnnouncements: {} }),
    showAllAskAiStandAloneForms: (): void => update({ hiddenAskAiStandAloneForms: {} }),

    /** Whether the editor runs for the first time since an update. Later calls return false. */
    verifyIfIsNewVersion(): boolean {
      const { lastLaunchedVersion } = getValues();
      if (lastLaunchedVersion === getAppVersion()) return false;
      update({ lastLaunchedVersion: getAppVersion() });
      return lastLaunchedVersion !== undefined;
    },

    /** The folder from which a resource of this kind was last chosen. */
    getLastUsedPath: (project: { getProjectFile(): string }, kind: string): string | undefined =>
      getValues().projectLastUsedPaths[project.getProjectFile()]?.[kind],
    setLastUsedPath(project: { getProjectFile(): string }, kind: string, folder: string): void {
      const paths = getValues().projectLastUsedPaths;
      const file = project.getProjectFile();
      update({ projectLastUsedPaths: { ...paths, [file]: { ...paths[file], [kind]: folder } } });
    },

    getDefaultEditorMosaicNode: (name: string): EditorMosaicNode | null =>
      getValues().defaultEditorMosaicNodes[name] ?? null,
    setDefaultEditorMosaicNode: (name: string, layout: EditorMosaicNode | null): void =>
      update({ defaultEditorMosaicNodes: { ...getValues().defaultEditorMosaicNodes, [name]: layout } }),

    getRecentProjectFiles: ({ limit }: { limit?: number } = {}): FileMetadataAndStorageProviderName[] =>
      getValues().recentProjectFiles.slice(0, limit),
    insertRecentProjectFile(entry: FileMetadataAndStorageProviderName): void {
      // Cloud projects are listed by their service.
      if (entry.storageProviderName === 'Cloud') return;
      const others = getValues().recentProjectFiles.filter((other) => !isSameFile(other, entry));
      update({ recentProjectFiles: [entry, ...others] });
    },
    removeRecentProjectFile: (entry: FileMetadataAndStorageProviderName): void =>
      update({
        recentProjectFiles: getValues().recentProjectFiles.filter((other) => !isSameFile(other, entry)),
      }),
    getProjectTrust: (fileMetadata: FileMetadata): ProjectTrust | null =>
      getValues().trustedProjects[getTrustKey(fileMetadata)] ?? null,
    /** Never takes a right away. */
    trustProject(fileMetadata: FileMetadata, trust: ProjectTrust): void {
      const { trustedProjects } = getValues();
      const key = getTrustKey(fileMetadata);
      if (trust === 'game' && trustedProjects[key]) return;
      update({ trustedProjects: { ...trustedProjects, [key]: trust } });
    },
    hadProjectOpenedDuringLastSession: (): boolean => getValues().hasProjectOpened,

    /** An empty accelerator removes the shortcut. The command's own `shortcut` is the default. */
    setShortcutForCommand(
      { name, shortcut = '' }: { name: string; shortcut?: string },
      accelerator: string,
    ): void {
      const { [name]: _previous, ...others } = getValues().userShortcutMap;
      update({ userShortcutMap: accelerator === shortcut ? others : { ...others, [name]: accelerator } });
    },
    resetShortcutsToDefault: (): void => update({ userShortcutMap: {} }),

    saveTutorialProgress({
      tutorialId,
      userId,
      ...progress
    }: TutorialProgressKey & InAppTutorialProgress): void {
      const all = getValues().inAppTutorialsProgress;
      update({
        inAppTutorialsProgress: {
          ...all,
          [tutorialId]: { ...all[tutorialId], [userId || 'anonymous']: progress },
        },
      });
    },
    getTutorialProgress: ({ tutorialId, userId }: TutorialProgressKey): InAppTutorialProgress | undefined =>
      getValues().inAppTutorialsProgress[tutorialId]?.[userId || 'anonymous'],

    getEditorStateForProject: (projectUuid: string): ProjectEditorState | null =>
      readProjectEditorState(getValues().editorStateByProject[projectUuid]),
    /** Null forgets the project. */
    setEditorStateForProject(projectUuid: string, state: Partial<ProjectEditorState> | null): void {
      const { [projectUuid]: previous, ...others } = getValues().editorStateByProject;
      const merged = state && {
        editorTabs: null,
        propertiesPanel: {},
        ...readProjectEditorState(previous),
        ...state,
      };
      update({ editorStateByProject: merged ? { ...others, [projectUuid]: merged } : others });
    },

    setAutomaticallyApplyAiRequestEditsForProjectId: (projectId: string, value: boolean): void =>
      update({
        automaticallyApplyAiRequestEditsByProjectId: {
          ...getValues().automaticallyApplyAiRequestEditsByProjectId,
          [projectId]: value,
        },
      }),
  };
}
