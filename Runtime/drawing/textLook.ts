import { newText } from '@core/tables/objectContents';
import { readColor } from '../colors';

/** How a text looks. Colours are 0xRRGGBB, the shadow's opacity goes from 0 to 255. */
export interface TextLook {
  font: string;
  characterSize: number;
  /** 0 leaves it to the font. */
  lineHeight: number;
  color: number;
  isBold: boolean;
  isItalic: boolean;
  alignment: string;
  verticalAlignment: string;
  hasOutline: boolean;
  outlineThickness: number;
  outlineColor: number;
  hasShadow: boolean;
  shadowDistance: number;
  shadowAngle: number;
  shadowColor: number;
  shadowOpacity: number;
  shadowBlurRadius: number;
}

export function readTextLook(data: Partial<typeof newText> = {}): TextLook {
  const content = { ...newText, ...data };
  return {
    font: content.font,
    characterSize: content.characterSize,
    lineHeight: content.lineHeight,
    color: readColor(content.color),
    isBold: content.bold,
    isItalic: content.italic,
    alignment: content.textAlignment,
    verticalAlignment: content.verticalTextAlignment,
    hasOutline: content.isOutlineEnabled,
    outlineThickness: content.outlineThickness,
    outlineColor: readColor(content.outlineColor),
    hasShadow: content.isShadowEnabled,
    shadowDistance: content.shadowDistance,
    shadowAngle: content.shadowAngle,
    shadowColor: readColor(content.shadowColor),
    shadowOpacity: content.shadowOpacity,
    shadowBlurRadius: content.shadowBlurRadius,
  };
}
