/**
 * Records when each "trigger once" was last evaluated. It is only evaluated when the conditions before it are true, so
 * one evaluated in the previous frame has been true since then.
 */
export class OnceTriggers {
  private readonly lastFrames = new Map<number, number>();

  trigger(id: number, frame: number): boolean {
    const last = this.lastFrames.get(id);
    this.lastFrames.set(id, frame);
    // A load can lead back to earlier frames, without what older saves didn't have.
    return last === undefined || last < frame - 1 || last > frame;
  }
  /** After a load into a scene that has played for more frames, or for fewer. */
  shift(frames: number): void {
    for (const [id, frame] of this.lastFrames) this.lastFrames.set(id, frame + frames);
  }
  /** After a load, for code in which triggers have other ids, or are gone. */
  renumber(findId: (id: number) => number | undefined): void {
    const entries = [...this.lastFrames];
    this.lastFrames.clear();
    for (const [oldId, frame] of entries) {
      const id = findId(oldId);
      if (id !== undefined) this.lastFrames.set(id, frame);
    }
  }
}
