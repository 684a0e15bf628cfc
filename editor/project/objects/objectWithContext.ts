import type { ObjectFolderOrObject } from '@core/library';

/** An item of the objects list. */
export interface ObjectFolderOrObjectWithContext {
  objectFolderOrObject: ObjectFolderOrObject;
  global: boolean;
}

/** The drag type of the objects list, which the scene canvas accepts too. */
export const objectWithContextDndType = 'VN_OBJECT_WITH_CONTEXT';
