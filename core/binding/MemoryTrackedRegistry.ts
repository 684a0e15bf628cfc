import { countsOf, deathAt, setCallContextId } from './memory';

/** What callers can learn about objects of the tracked classes that the library destroyed itself. */
export class MemoryTrackedRegistry {
  static isDead(address: number, className: string): boolean {
    return deathAt(address, className) !== undefined;
  }
  static getDeadContextId(address: number, className: string): number {
    return deathAt(address, className)?.contextId ?? -1;
  }
  static getDeadContextTimeMs(address: number, className: string): number {
    return deathAt(address, className)?.timeMs ?? 0;
  }
  static setCurrentCallContextId(id: number): void {
    setCallContextId(id);
  }
  static getAliveCountForClass(className: string): number {
    return countsOf(className).alive;
  }
  static getDeadCountForClass(className: string): number {
    return countsOf(className).dead;
  }
}
