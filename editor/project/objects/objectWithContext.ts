import type { ObjectFolderOrObject, ObjectGroup, vnObject } from '@core/library';

/** `global` tells an object of the project from one of the scene or custom object. */
export interface ObjectWithContext {
  object: vnObject;
  global: boolean;
}

export interface GroupWithContext {
  group: ObjectGroup;
  global: boolean;
}

/** An item of the objects list. */
export interface ObjectFolderOrObjectWithContext {
  objectFolderOrObject: ObjectFolderOrObject;
  global: boolean;
}

/** The drag type of the objects list, which the scene canvas accepts too. */
export const objectWithContextDndType = 'VN_OBJECT_WITH_CONTEXT';
