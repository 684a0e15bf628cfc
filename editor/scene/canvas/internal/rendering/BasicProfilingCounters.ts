/** What one frame took, in milliseconds. */
export class BasicProfilingCounters {
  /**
   * By object name: all instances of an object share one counter.
   */
  readonly instanceCounters = new Map<string, { updateCount: number; totalUpdateTime: number }>();
  totalInstancesUpdateCount = 0;
  totalInstancesUpdateTime = 0;
  /**
   * `countUpdate` leaves the three rendering times alone. Whoever draws the frame has to add them.
   */
  totalCanvasRenderingTime = 0;
  totalCanvas3DRenderingTime = 0;
  totalCanvasUiRenderingTime = 0;

  /**
   * Updates of 2 ms and 3 ms for one name give it 2 updates and 5 ms, and add the same to the
   * totals.
   */
  countUpdate(objectName: string, time: number): void {
    const counter = this.instanceCounters.get(objectName) ?? { updateCount: 0, totalUpdateTime: 0 };
    this.instanceCounters.set(objectName, counter);
    counter.updateCount++;
    counter.totalUpdateTime += time;
    this.totalInstancesUpdateCount++;
    this.totalInstancesUpdateTime += time;
  }

  /**
   * Objects come in the order of their first update, below a blank line. Times are rounded only
   * here.
   */
  toLines(): string[] {
    const ms = (time: number) => `${time.toFixed(2)}ms`;
    return [
      `Instances update count: ${this.totalInstancesUpdateCount}`,
      `Instances update time: ${ms(this.totalInstancesUpdateTime)}`,
      `Canvas rendering time: ${ms(this.totalCanvasRenderingTime)}`,
      `Canvas3D rendering time: ${ms(this.totalCanvas3DRenderingTime)}`,
      `Canvas UI rendering time: ${ms(this.totalCanvasUiRenderingTime)}`,
      ' ',
      ...Array.from(
        this.instanceCounters,
        ([name, { updateCount, totalUpdateTime }]) =>
          `${name}: ${updateCount} updates, ${ms(totalUpdateTime)}`,
      ),
    ];
  }
}
