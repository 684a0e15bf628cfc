/*
 * Times nested sections of frames and adds them up in a tree, from which averages per frame are
 * taken. Sections opened inside another become its children, tracked by a stack that is emptied
 * when the frame ends.
 */
import type { FrameProfiler } from '../engine';

/** How long a section of a frame takes, in milliseconds, with the sections in it. */
export interface Measures {
  time: number;
  subsections: Record<string, Measures>;
}

/**
 * Without a prototype, a section called "constructor" can't be mistaken for an existing entry.
 */
const newMeasures = (): Measures => ({ time: 0, subsections: Object.create(null) });

/** Adds up what the sections of frames take. */
export class Profiler implements FrameProfiler {
  private readonly total = newMeasures();
  private readonly open: { name: string; measures: Measures; start: number }[] = [];
  private framesCount = 0;

  begin(section: string): void {
    const { subsections } = this.open.at(-1)?.measures ?? this.total;
    subsections[section] ??= newMeasures();
    this.open.push({ name: section, measures: subsections[section], start: performance.now() });
  }
  /**
   * Given a name, also closes the sections still open inside it; a name that isn't open closes
   * them all.
   */
  end(name?: string): void {
    const section = this.open.pop();
    if (!section) return;
    const time = performance.now() - section.start;
    section.measures.time += time;
    // Inner sections are already within the outermost one's time.
    if (this.open.length === 0) this.total.time += time;
    if (name !== undefined && section.name !== name) this.end(name);
  }
  endFrame(): void {
    // A section that failed never ended.
    this.open.length = 0;
    this.framesCount++;
  }

  getFramesCount(): number {
    return this.framesCount;
  }
  getAverage(): Measures {
    // Divides by all frames, so 6 ms in one frame of three gives 2.
    const average = ({ time, subsections }: Measures): Measures => ({
      time: time / Math.max(1, this.framesCount),
      subsections: Object.fromEntries(
        Object.entries(subsections).map(([name, measures]) => [name, average(measures)]),
      ),
    });
    return average(this.total);
  }
}
