import type { InstanceData } from '@core/tables/savedFormat';
import { getChangedValues, type InstanceContainer, registerObject } from '@runtime/engine';
import { RuntimeObject3D } from './A_RuntimeObject3D';

const faceNames = ['front', 'back', 'left', 'right', 'top', 'bottom'] as const;
export type FaceName = (typeof faceNames)[number];

type FaceImages = { [Name in FaceName as `${Name}FaceResourceName`]?: string };
type FaceFlags = { [Name in FaceName as `${Name}FaceVisible` | `${Name}FaceResourceRepeat`]?: boolean };

export interface CubeContent extends FaceImages, FaceFlags {
  width?: number;
  height?: number;
  depth?: number;
  enableTextureTransparency?: boolean;
  facesOrientation?: string;
  backFaceUpThroughWhichAxisRotation?: string;
  tileScale?: number;
  materialType?: string;
  /** `R;G;B` */
  tint?: string;
  isCastingShadow?: boolean;
  isReceivingShadow?: boolean;
}
interface CubeData {
  name: string;
  type: string;
  content?: CubeContent;
}

/** A box with an image on each face. */
export class Cube3DRuntimeObject extends RuntimeObject3D {
  /** Its initial data, with what events have changed since. */
  content: CubeContent;

  constructor(container: InstanceContainer, data: CubeData, instance?: InstanceData) {
    super(container, { ...data }, instance);
    this.content = { ...data.content };
  }
  override updateFrom(data: CubeData): void {
    const { content: old = {} } = this.data as CubeData;
    // Older projects lack some values, and do so again once a change is undone.
    const missing = Object.fromEntries(Object.keys(old).map((name) => [name, undefined]));
    this.content = { ...this.content, ...getChangedValues(old, { ...missing, ...data.content }) };
    super.updateFrom({ ...data });
  }

  private changeContent(content: CubeContent): void {
    this.content = { ...this.content, ...content };
    this.markChanged();
  }
  isFaceVisible(face: string): boolean {
    return this.content[`${face as FaceName}FaceVisible`] ?? true;
  }
  setFaceVisibility(face: string, isVisible: boolean): void {
    this.changeContent({ [`${face}FaceVisible`]: isVisible });
  }
  setFaceResourceName(face: string, imageName: string): void {
    this.changeContent({ [`${face}FaceResourceName`]: imageName });
  }
  getColor(): string {
    return this.content.tint || '255;255;255';
  }
  setColor(tint: string): void {
    this.changeContent({ tint });
  }
}

registerObject('Scene3D::Cube3DObject', Cube3DRuntimeObject);
