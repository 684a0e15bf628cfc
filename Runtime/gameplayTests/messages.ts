/** In characters. */
const longestText = 10_000;

/** A script may log all that its game holds, again and again: sending and showing that would freeze the editor. */
export function shortenText(value: unknown): string {
  const text = String(value);
  return text.length > longestText ? `${text.slice(0, longestText)}…` : text;
}

/** What the editor asks for: a script that plays the game. */
export interface TestRequest {
  testName: string;
  source: string;
  /** How long the test may play, in real time. */
  timeoutMs: number;
  loadingTimeoutMs: number;
  stateInspectors?: StateInspectors;
  /** 1 is real time. Without one, the game plays as fast as it can. */
  speedFactor?: number;
  maxScreenshots?: number;
}

/** The parameterless conditions and expressions of objects and behaviors, by their types. */
export interface StateInspectors {
  objects?: Record<string, StateInspector[]>;
  behaviors?: Record<string, StateInspector[]>;
}
export interface StateInspector {
  name: string;
  functionName: string;
  kind: 'boolean' | 'number' | 'string';
}

export type TestStatus = 'passed' | 'failed' | 'error' | 'stopped' | 'timeout';

export interface TestResult {
  testName: string;
  status: TestStatus;
  framesExecuted: number;
  durationMs: number;
  loadingMs: number;
  timeoutMs: number;
  /** How long the browser suspended the game because it was hidden. */
  hiddenStallMs: number;
  gameTimeMs: number;
  /** Failed assertions have their line in the script. */
  assertions: { passed: boolean; message: string; line?: number }[];
  errors: string[];
  warnings: string[];
  consoleLogs: ConsoleLog[];
  /** What the test did, and what happened to the scenes. */
  eventLog: { frame: number; event: string }[];
  finalState: object | null;
  screenshots: Screenshot[];
  screenshotsTakenCount: number;
  droppedScreenshots: number;
  profiles: object[];
  performance: { averageFrameMs: number; slowestFrameMs: number };
}
export interface ConsoleLog {
  level: 'log' | 'info' | 'warn' | 'error';
  message: string;
}
export interface Screenshot {
  label: string;
  frame: number;
  width: number;
  height: number;
  jpegBase64: string;
}
