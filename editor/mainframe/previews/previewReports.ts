import type { DebuggerId, PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import { gameplayTestFrameDebuggerId } from '@editor/preview/PreviewDebuggerServer';
import { SafeExtractor } from '@foundation/SafeExtractor';

export interface PreviewStatus {
  isPaused: boolean;
  /** The game runs inside the editor, to be edited there. */
  isInGameEdition: boolean;
  sceneName: string | null;
}

/** Says how a running game took over changes. */
export interface HotReloadLog {
  /** "error" and "fatal" mean that it couldn't. */
  kind: string;
  message: string;
}

/** An error of an extension's code while a scene was edited inside the running game. */
export interface InGameEditorExtensionError {
  id: number;
  /** The same error has the same key, however often it is thrown. */
  key: string;
  extensionName: string | null;
  phase: string;
  type: string | null;
  message: string;
  stack: string;
  count: number;
}

export interface PreviewReports {
  statuses: Readonly<Record<DebuggerId, PreviewStatus>>;
  gameHotReloadLogs: readonly HotReloadLog[];
  editorHotReloadLogs: readonly HotReloadLog[];
  /** The first crash of the editor inside the game. */
  editorUncaughtError: { message: string } | null;
  inGameEditorExtensionErrors: readonly InGameEditorExtensionError[];
}

export const noPreviewReports: PreviewReports = {
  statuses: {},
  gameHotReloadLogs: [],
  editorHotReloadLogs: [],
  editorUncaughtError: null,
  inGameEditorExtensionErrors: [],
};

const maxExtensionErrors = 20;
let nextExtensionErrorId = 1;

/** Games that people play, as opposed to the one that is edited. */
export const getNonEditionPreviewsCount = ({ statuses }: PreviewReports): number =>
  Object.entries(statuses).filter(
    ([id, { isInGameEdition }]) => !isInGameEdition && id !== gameplayTestFrameDebuggerId,
  ).length;

export function forgetPreview({ statuses, ...reports }: PreviewReports, id: DebuggerId): PreviewReports {
  const { [id]: closed, ...others } = statuses;
  console.info(`Connection closed with preview with id "${id}". Last status was:`, closed);
  return { ...reports, statuses: others };
}

const { extractBooleanProperty, extractNumberProperty, extractStringProperty } = SafeExtractor;

/** Follows what a game tells. Messages come from the game's page, so nothing of them is taken for granted. */
export function followMessage(
  reports: PreviewReports,
  id: DebuggerId,
  { command, payload }: PreviewDebuggerMessage,
): PreviewReports {
  const isInGameEdition = extractBooleanProperty(payload, 'isInGameEdition') ?? false;
  switch (command) {
    case 'status': {
      const status = {
        isPaused: extractBooleanProperty(payload, 'isPaused') ?? false,
        isInGameEdition,
        sceneName: extractStringProperty(payload, 'sceneName'),
      };
      return { ...reports, statuses: { ...reports.statuses, [id]: status } };
    }
    case 'hotReloader.logs': {
      const logs = readLogs(payload);
      return isInGameEdition
        ? { ...reports, editorHotReloadLogs: logs, inGameEditorExtensionErrors: [] }
        : { ...reports, gameHotReloadLogs: logs };
    }
    case 'inGameEditor.extensionError':
      return {
        ...reports,
        inGameEditorExtensionErrors: addExtensionError(reports.inGameEditorExtensionErrors, payload),
      };
    case 'game.crashed': {
      if (!isInGameEdition || reports.editorUncaughtError) return reports;
      const exception = SafeExtractor.extractObjectProperty(payload, 'exception');
      const message = extractStringProperty(exception, 'message') ?? '';
      return { ...reports, editorUncaughtError: { message } };
    }
    default:
      return reports;
  }
}

const readLogs = (payload: unknown): HotReloadLog[] =>
  (SafeExtractor.extractArrayProperty(payload, 'logs') ?? []).map((log) => ({
    kind: extractStringProperty(log, 'kind') ?? '',
    message: extractStringProperty(log, 'message') ?? '',
  }));

function addExtensionError(
  errors: readonly InGameEditorExtensionError[],
  payload: unknown,
): readonly InGameEditorExtensionError[] {
  const key = extractStringProperty(payload, 'key') ?? '';
  const count = extractNumberProperty(payload, 'count') ?? 1;
  if (errors.some((error) => error.key === key))
    return errors.map((error) => (error.key === key ? { ...error, count } : error));
  if (errors.length >= maxExtensionErrors) return errors;
  const error: InGameEditorExtensionError = {
    id: nextExtensionErrorId++,
    key,
    count,
    extensionName: extractStringProperty(payload, 'extensionName'),
    phase: extractStringProperty(payload, 'phase') ?? '',
    type: extractStringProperty(payload, 'type'),
    message: extractStringProperty(payload, 'message') ?? '',
    stack: extractStringProperty(payload, 'stack') ?? '',
  };
  return [...errors, error];
}
