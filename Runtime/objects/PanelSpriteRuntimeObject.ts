import { newPanelSprite } from '@core/tables/objectContents';
import type { InstanceData } from '@core/tables/savedFormat';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { type ImageBoxData, ImageBoxRuntimeObject } from './ImageBoxRuntimeObject';

interface PanelSpriteData extends ImageBoxData {
  content?: Partial<typeof newPanelSprite>;
}

export interface PanelMargins {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** A nine-slice image, whose borders keep their thickness when it is resized, such as a panel or a button. */
export class PanelSpriteRuntimeObject extends ImageBoxRuntimeObject {
  margins: PanelMargins = { left: 0, top: 0, right: 0, bottom: 0 };
  /** The borders and the middle are repeated, not stretched. */
  isTiled = false;

  constructor(container: InstanceContainer, data: PanelSpriteData, instance?: InstanceData) {
    super(container, data, instance);
    this.takeBorders(data);
  }
  override updateFrom(data: PanelSpriteData): void {
    super.updateFrom(data);
    this.takeBorders(data);
  }
  private takeBorders({ content }: PanelSpriteData): void {
    const { leftMargin, topMargin, rightMargin, bottomMargin, tiled } = { ...newPanelSprite, ...content };
    this.margins = { left: leftMargin, top: topMargin, right: rightMargin, bottom: bottomMargin };
    this.isTiled = tiled;
  }
}
