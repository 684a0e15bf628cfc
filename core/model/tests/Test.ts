/*
 * Keeps a scripted test and the outcome of its last run in one flat record, `values`. The
 * accessors read and write that record, save turns it into JSON data, and load replaces it as a
 * whole, with `defaults` as the model for readLike. The setters store what they get without
 * checking it.
 */
import { type JsonRecord, readLike } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';

/**
 * A new stored field starts with an entry here: it then reaches new tests, save and load without
 * more code.
 */
const defaults = {
  name: '',
  description: '',
  type: 'javascript',
  source: '',
  /** How long it may play, in real time; 0 when it has no limit of its own. */
  timeoutMs: 0,
  lastRunStatus: '',
  /** Milliseconds since 1970; 0 when it never ran. */
  lastRunAt: 0,
  lastRunDurationMs: 0,
  lastRunFramesExecuted: 0,
};

/** A script that plays the game and checks what happens. */
export class Test extends SerializableObject {
  /**
   * A copy for each test, since the setters write into it. A shallow one is enough because the
   * values are strings and numbers.
   */
  values = { ...defaults };

  get name(): string {
    return this.values.name;
  }
  set name(name: string) {
    this.values.name = name;
  }
  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getDescription(): string {
    return this.values.description;
  }
  setDescription(description: string): void {
    this.values.description = description;
  }
  getType(): string {
    return this.values.type;
  }
  getSource(): string {
    return this.values.source;
  }
  setSource(source: string): void {
    this.values.source = source;
  }

  getTimeoutMs(): number {
    return this.values.timeoutMs;
  }
  setTimeoutMs(timeout: number): void {
    this.values.timeoutMs = timeout;
  }

  getLastRunStatus(): string {
    return this.values.lastRunStatus;
  }
  setLastRunStatus(status: string): void {
    this.values.lastRunStatus = status;
  }
  getLastRunAt(): number {
    return this.values.lastRunAt;
  }
  setLastRunAt(time: number): void {
    this.values.lastRunAt = time;
  }
  getLastRunDurationMs(): number {
    return this.values.lastRunDurationMs;
  }
  setLastRunDurationMs(duration: number): void {
    this.values.lastRunDurationMs = duration;
  }
  getLastRunFramesExecuted(): number {
    return this.values.lastRunFramesExecuted;
  }
  setLastRunFramesExecuted(frames: number): void {
    this.values.lastRunFramesExecuted = frames;
  }

  save(): JsonRecord {
    // A timeout of 0 leaves no key in the data, while 5000 is written after the other values.
    // Those are written even when they are empty or 0.
    const { timeoutMs, ...values } = this.values;
    return timeoutMs ? { ...values, timeoutMs } : values;
  }
  load(data: JsonRecord): void {
    this.values = readLike(data, defaults);
  }
}
