import type { BackendFactory } from 'dnd-core';
import { TouchBackendImpl } from 'react-dnd-touch-backend';

/** The touch backend, which also takes the mouse, once for each window. */
export class WindowTouchBackend extends TouchBackendImpl {
  override setup(): void {
    // It allows only one for the whole page, though each listens to a document of its own.
    Reflect.set(TouchBackendImpl, 'isSetUp', false);
    super.setup();
  }
}

export const createWindowTouchBackend: BackendFactory = (manager, context, options) =>
  new WindowTouchBackend(manager, context, options);
