import type { BoundObject } from '@core/library';

/** Whether the core library returned its null object. */
export const isNullPointer = (library: Pick<typeof vn, 'getPointer'>, object: BoundObject): boolean =>
  library.getPointer(object) === 0;
