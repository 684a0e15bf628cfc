import type { RuntimeObject } from '../objects/RuntimeObject';
import { reportFailure } from '../reportError';

/** The objects whose renderers have to follow a change. The list keeps its memory: thousands may change in each frame. */
export class ChangedObjects {
  private readonly objects: (RuntimeObject | null)[] = [];
  private count = 0;

  add(object: RuntimeObject): void {
    this.objects[this.count++] = object;
  }
  /** While a game is hidden, none of them is drawn. */
  forgetDeleted(): void {
    const { objects } = this;
    let kept = 0;
    for (let i = 0; i < this.count; i++) if (!objects[i]!.wasDeleted()) objects[kept++] = objects[i]!;
    objects.fill(null, kept, this.count);
    this.count = kept;
  }
  /** One that throws doesn't stop the others. Those that change meanwhile wait for the next frame. */
  render(): void {
    const { objects, count } = this;
    for (let i = 0; i < count; i++) {
      const object = objects[i]!;
      try {
        object.render();
      } catch (error) {
        reportFailure(`"${object.name}" can't be drawn`, error);
      }
    }
    objects.copyWithin(0, count, this.count);
    // Deleted objects must not stay in memory.
    objects.fill(null, this.count - count, this.count);
    this.count -= count;
  }
}
