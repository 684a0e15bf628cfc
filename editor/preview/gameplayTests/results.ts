import { SafeExtractor } from '@foundation/SafeExtractor';
import { type GameplayTestFinalStatus, toFinalStatus } from './statuses';

export interface GameplayTestAssertion {
  passed: boolean;
  message: string;
  /** In the script, from 1. Only failed assertions have it. */
  line?: number;
}

export interface GameplayTestScreenshot {
  label?: string;
  frame: number;
  width: number;
  height: number;
  pngBase64?: string;
  jpegBase64?: string;
}

export type GameplayTestLogLevel = 'log' | 'info' | 'warn' | 'error';

/** What the scene held at the end, apart from its objects for agents only. */
interface GameplayTestFinalState {
  objects: { name: string }[];
}

export interface GameplayTestResult {
  testName: string;
  status: GameplayTestFinalStatus;
  framesExecuted: number;
  /** Real time, loading included. */
  durationMs: number;
  loadingMs: number;
  timeoutMs: number;
  /** How long the game stood still while the editor was hidden. */
  hiddenStallMs: number;
  gameTimeMs: number;
  assertions: GameplayTestAssertion[];
  /** Errors thrown by the script start with their line: "Line 3: …". */
  errors: string[];
  warnings: unknown[];
  consoleLogs: { level: GameplayTestLogLevel; message: string }[];
  eventLog: { frame: number; event: string }[];
  finalState: GameplayTestFinalState | null;
  screenshots: GameplayTestScreenshot[];
  screenshotsTakenCount?: number;
  droppedScreenshots?: number;
  profiles: unknown[];
  performance: object | null;
}

/** The result of a test for which the game sent none. */
export const makeGameplayTestResult = (
  testName: string,
  status: GameplayTestFinalStatus,
  errorMessage: string,
  hiddenStallMs = 0,
): GameplayTestResult => ({
  testName,
  status,
  framesExecuted: 0,
  durationMs: 0,
  loadingMs: 0,
  timeoutMs: 0,
  hiddenStallMs,
  gameTimeMs: 0,
  assertions: [],
  errors: [errorMessage],
  warnings: [],
  consoleLogs: [],
  eventLog: [],
  finalState: null,
  screenshots: [],
  profiles: [],
  performance: null,
});

export const toFiniteNumber = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0);

/** In characters. Games shorten their texts themselves, but those of strangers can send anything. */
const longestText = 10_000;
const toText = (value: unknown): string => String(value).slice(0, longestText + 1);

const toList = <Item>(value: Item[] | undefined): Item[] =>
  Array.isArray(value) ? value.filter((item) => item !== null && item !== undefined) : [];

/** Reads the result that the game sent. What the editor displays or stores is brought to its type. */
export function readGameplayTestResult(testName: string, payload: unknown): GameplayTestResult {
  const sent = (payload ?? {}) as Partial<GameplayTestResult>;
  const finalState = SafeExtractor.extractObject(sent.finalState) as GameplayTestFinalState | null;
  const withText = <Item extends { message: string }>(item: Item) => ({
    ...item,
    message: toText(item.message),
  });
  return {
    ...makeGameplayTestResult(testName, 'error', ''),
    ...sent,
    testName,
    status: toFinalStatus(sent.status) ?? 'error',
    framesExecuted: toFiniteNumber(sent.framesExecuted),
    durationMs: toFiniteNumber(sent.durationMs),
    hiddenStallMs: toFiniteNumber(sent.hiddenStallMs),
    assertions: toList(sent.assertions).map(withText),
    errors: toList(sent.errors).map(toText),
    warnings: toList(sent.warnings),
    consoleLogs: toList(sent.consoleLogs).map(withText),
    eventLog: toList(sent.eventLog).map(({ frame, event }) => ({
      frame: toFiniteNumber(frame),
      event: toText(event),
    })),
    finalState: finalState && { ...finalState, objects: toList(finalState.objects) },
    screenshots: toList(sent.screenshots),
  };
}

/** Splits off the line of the script that an error starts with. */
export function parseGameplayTestError(error: string): { line?: number; message: string } {
  const match = /^Line (\d+): /.exec(error);
  return match ? { line: Number(match[1]), message: error.slice(match[0].length) } : { message: error };
}

/** The form that tools return and the command line writes. */
export const serializeGameplayTestResult = (result: GameplayTestResult) => ({
  status: result.status,
  testName: result.testName,
  framesExecuted: result.framesExecuted,
  durationMs: result.durationMs,
  loadingMs: result.loadingMs,
  timeoutMs: result.timeoutMs,
  hiddenStallMs: result.hiddenStallMs,
  gameTimeMs: result.gameTimeMs,
  assertions: result.assertions,
  errors: result.errors,
  warnings: result.warnings ?? [],
  consoleLogs: result.consoleLogs.map(({ level, message }) => `[${level}] ${message}`),
  eventLog: result.eventLog,
  finalState: result.finalState,
  screenshots: result.screenshots.map(({ pngBase64, ...screenshot }) =>
    pngBase64 ? { ...screenshot, format: 'png' } : screenshot,
  ),
  screenshotsTakenCount: result.screenshotsTakenCount,
  droppedScreenshots: result.droppedScreenshots,
  profiles: result.profiles,
  performance: result.performance,
});
