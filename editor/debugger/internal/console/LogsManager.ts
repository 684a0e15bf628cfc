import { Store } from '@foundation/Store';

export interface DebuggerLog {
  type: string;
  /** In milliseconds. */
  timestamp: number;
  group: string;
  message: string;
  internal: boolean;
}

/** A game can send anything. */
export function readDebuggerLog(payload: unknown): DebuggerLog {
  const { type = 'info', timestamp, group, message, internal } = (payload ?? {}) as Partial<DebuggerLog>;
  return {
    type: String(type),
    timestamp: Number(timestamp) || 0,
    group: String(group ?? ''),
    message: String(message),
    internal: !!internal,
  };
}

export interface NumberedLog extends DebuggerLog {
  /** Counts from the oldest, so it doesn't change when others arrive. */
  number: number;
}

/**
 * In milliseconds. Each commit costs time for all logs: those of a game that has logged in each frame for hours must
 * not take up the editor.
 */
const getCommitDelay = (logsCount: number): number => Math.max(200, logsCount / 400);

/** Collects the logs of one game. They are published in batches: a game may log in each frame. */
export class LogsManager {
  /** Logs are newest first, groups in the order of their first appearance. */
  readonly store = new Store<{ logs: readonly NumberedLog[]; groups: readonly string[] }>({
    logs: [],
    groups: [],
  });
  private pending: NumberedLog[] = [];

  addLog(log: DebuggerLog): void {
    const { logs, groups } = this.store.getState();
    if (this.pending.length === 0) setTimeout(() => this.commit(), getCommitDelay(logs.length));
    this.pending.push({ ...log, number: logs.length + this.pending.length });
    if (!groups.includes(log.group)) this.store.update({ groups: [...groups, log.group] });
  }

  private commit(): void {
    const newestFirst = this.pending.reverse();
    this.pending = [];
    this.store.update(({ logs }) => ({ logs: newestFirst.concat(logs) }));
  }
}
