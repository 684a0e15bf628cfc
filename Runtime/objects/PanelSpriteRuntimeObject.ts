import { readColor, writeColor } from '../colors';
import type { InstanceData } from '../data';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { type BoxData, BoxRuntimeObject } from './BoxRuntimeObject';

interface PanelSpriteData extends BoxData {
  content?: BoxData['content'] & {
    texture?: string;
    leftMargin?: number;
    topMargin?: number;
    rightMargin?: number;
    bottomMargin?: number;
    tiled?: boolean;
  };
}

export interface PanelMargins {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** An image whose borders keep their thickness when it is made larger, such as a panel or a button. */
export class PanelSpriteRuntimeObject extends BoxRuntimeObject {
  texture = '';
  margins: PanelMargins = { left: 0, top: 0, right: 0, bottom: 0 };
  /** The borders and the middle are repeated, not stretched. */
  isTiled = false;
  tint = 0xffffff;

  constructor(container: InstanceContainer, data: PanelSpriteData, instance?: InstanceData) {
    super(container, data, instance);
    this.takeLook(data);
  }
  override updateFrom(data: PanelSpriteData): void {
    super.updateFrom(data);
    this.takeLook(data);
  }
  private takeLook({ content = {} }: PanelSpriteData): void {
    const { leftMargin = 0, topMargin = 0, rightMargin = 0, bottomMargin = 0 } = content;
    this.texture = content.texture ?? '';
    this.margins = { left: leftMargin, top: topMargin, right: rightMargin, bottom: bottomMargin };
    this.isTiled = content.tiled ?? false;
  }

  getTexture(): string {
    return this.texture;
  }
  setTexture(name: string): void {
    this.texture = name;
    this.markChanged();
  }
  getColor(): string {
    return writeColor(this.tint);
  }
  setColor(color: string): void {
    this.tint = readColor(color);
    this.markChanged();
  }
}
