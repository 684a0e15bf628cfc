/** More than a wide screen shows. */
const mostPeaks = 4096;

/**
 * The loudest values along a sound, for its waveform. How long a sound is only shows at its end, so whenever there are
 * too many peaks, each two become one.
 */
export class Peaks {
  private peaks: number[] = [];
  private valuesEach = 64;
  private valuesInLast = this.valuesEach;

  add(values: Float32Array): void {
    for (let index = 0; index < values.length; ) {
      if (this.valuesInLast === this.valuesEach) this.startPeak();
      const end = Math.min(values.length, index + this.valuesEach - this.valuesInLast);
      this.valuesInLast += end - index;
      let peak = this.peaks.at(-1)!;
      for (; index < end; index++) peak = Math.max(peak, Math.abs(values[index]!));
      this.peaks[this.peaks.length - 1] = peak;
    }
  }
  private startPeak(): void {
    if (this.peaks.length === mostPeaks) {
      this.peaks = this.peaks.flatMap((peak, index) =>
        index % 2 === 0 ? Math.max(peak, this.peaks[index + 1]!) : [],
      );
      this.valuesEach *= 2;
    }
    this.peaks.push(0);
    this.valuesInLast = 0;
  }

  get(): number[] {
    return this.peaks;
  }
}
