/**
 * The core library. The bootstrap loads it before any editor code runs, so editors use the global `vn`
 * directly; its classes are imported as types from `@core/library`.
 */
import type { CoreLibrary } from '@core/initialize';

declare global {
  var vn: CoreLibrary;
}
