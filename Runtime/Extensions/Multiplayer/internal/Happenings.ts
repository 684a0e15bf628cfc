/** What just happened: the events of one frame see it, the first that starts afterwards. */
export class Happenings<Happening> {
  private coming = new Set<Happening>();
  private current = new Set<Happening>();

  add(happening: Happening): void {
    this.coming.add(happening);
  }
  has(happening: Happening): boolean {
    return this.current.has(happening);
  }
  hasAny(): boolean {
    return this.current.size > 0;
  }
  forget(): void {
    this.coming.clear();
    this.current.clear();
  }
  beginFrame(): void {
    if (this.coming.size + this.current.size > 0) [this.current, this.coming] = [this.coming, new Set()];
  }
}
