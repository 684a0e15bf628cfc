/** What the editor and the in-game editor exchange to find surfaces. */

/** What is edited: a scene, an external layout on its scene, or a variant of a custom object. */
export interface EditedLocation {
  sceneName: string | null;
  externalLayoutName: string | null;
  /** `Extension::Object` */
  eventsBasedObjectType: string | null;
  /** Empty for the default variant. */
  eventsBasedObjectVariantName: string | null;
}

export interface RaycastRequest {
  rays: { from: number[]; to: number[]; excludedInstanceUuid?: string }[];
  /** `2d` looks for 2D objects along the ground, `3d` for the others. */
  mode: '2d' | '3d';
  /** All objects when null. */
  includedObjectNames: string[] | null;
  excludedObjectNames: string[];
  excludedInstanceUuids: string[];
}
export interface RaycastHit {
  x: number;
  y: number;
  z: number;
  objectName: string;
  instanceUuid: string;
}
export interface RaycastAnswer {
  editedLocation: EditedLocation | null;
  /** One for each ray. */
  hits: (RaycastHit | null)[];
}
