/*
 * Keeps what running games have told the editor: their status, the logs of hot reloads, and the
 * errors of the in-game editor. The functions work like reducers: they take the current reports
 * and return new ones, or the same object when a message changes nothing, and the caller has to
 * store the result. Payloads are read property by property with fallbacks, so a malformed message
 * yields defaults. The flag isInGameEdition in a payload decides whether logs and crashes count
 * for the in-game editor or for a preview.
 */
import type { InGameEditorExtensionError } from '@editor/preview/extensionErrors';
import type { DebuggerId, PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import {
  embeddedGameFrameDebuggerId,
  gameplayTestFrameDebuggerId,
} from '@editor/preview/PreviewDebuggerServer';
import { SafeExtractor } from '@foundation/SafeExtractor';

export interface PreviewStatus {
  isPaused: boolean;
  /** Runs the game as the in-game editor. */
  isInGameEdition: boolean;
  /**
   * Null when the status message names no scene.
   */
  sceneName: string | null;
}

/** A log entry of a hot reload. */
export interface HotReloadLog {
  /** "error" and "fatal" mean that it failed. */
  kind: string;
  message: string;
}

export interface PreviewReports {
  /**
   * Holds an entry from a game's first status message until forgetPreview removes it.
   */
  statuses: Readonly<Record<DebuggerId, PreviewStatus>>;
  gameHotReloadLogs: readonly HotReloadLog[];
  editorHotReloadLogs: readonly HotReloadLog[];
  /** The first crash of the in-game editor. */
  editorUncaughtError: { message: string } | null;
  inGameEditorExtensionErrors: readonly InGameEditorExtensionError[];
}

/**
 * The starting point. It can be shared, since the functions below copy reports and never write
 * into them.
 */
export const noPreviewReports: PreviewReports = {
  statuses: {},
  gameHotReloadLogs: [],
  editorHotReloadLogs: [],
  editorUncaughtError: null,
  inGameEditorExtensionErrors: [],
};

const maxExtensionErrors = 20;
/**
 * Lives outside the reports, so clearing the errors doesn't restart it: after errors 1 to 3 are
 * cleared, the next one gets 4, and no id returns within a session.
 */
let nextExtensionErrorId = 1;

/** What runs in the editor's own frames, whatever it tells. */
const framedGames: readonly DebuggerId[] = [embeddedGameFrameDebuggerId, gameplayTestFrameDebuggerId];

/** Previews, as opposed to the in-game editor. */
export const getNonEditionPreviewsCount = ({ statuses }: PreviewReports): number =>
  Object.entries(statuses).filter(
    ([id, { isInGameEdition }]) => !isInGameEdition && !framedGames.includes(id),
  ).length;

/**
 * Drops only the status. Logs and errors stay, so they can still be read after the game has
 * closed.
 */
export function forgetPreview({ statuses, ...reports }: PreviewReports, id: DebuggerId): PreviewReports {
  const { [id]: closed, ...others } = statuses;
  console.info(`Connection closed with preview with id "${id}". Last status was:`, closed);
  return { ...reports, statuses: others };
}

const { extractBooleanProperty, extractNumberProperty, extractStringProperty } = SafeExtractor;

/** Handles a message from a game. Messages come from the game's page and are untrusted. */
export function followMessage(
  reports: PreviewReports,
  id: DebuggerId,
  { command, payload }: PreviewDebuggerMessage,
): PreviewReports {
  // A message without the flag counts as coming from a preview.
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
      // Each message replaces the earlier logs. One from the in-game editor also clears its
      // extension errors, as they belong to the code before the reload.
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
      // Crashes of previews are ignored here, and a later crash doesn't overwrite the first.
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
  // Errors are told apart by this key. A known key only gets the new count, which replaces the old
  // one: 3 followed by 7 gives 7, not 10.
  const key = extractStringProperty(payload, 'key') ?? '';
  const count = extractNumberProperty(payload, 'count') ?? 1;
  if (errors.some((error) => error.key === key))
    return errors.map((error) => (error.key === key ? { ...error, count } : error));
  // Checked after the search for a known key, so with 20 errors listed a 21st key is dropped while
  // the counts of the listed ones still change.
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
