/*
 * Gives the properties panels one shared set of icons, each a lucide drawing passed once through
 * outlineIcon when the module loads. Panels import them by role, so a drawing can be swapped here
 * without touching them.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  Blend,
  Box,
  Boxes,
  BringToFront,
  CaretsToAxisDashedHorizontal,
  CaretsToAxisDashedVertical,
  Clapperboard,
  Link,
  LockOpen,
  Rotate3d,
  RotateCw,
  Shapes,
  Unlink,
  Wifi,
  WifiOff,
} from 'lucide-react';

export const Object2DIcon = outlineIcon(Shapes);
export const Object3DIcon = outlineIcon(Box);
export const ObjectGroupIcon = outlineIcon(Boxes);
export const SceneIcon = outlineIcon(Clapperboard);
export const FreeIcon = outlineIcon(LockOpen);
export const LinkedIcon = outlineIcon(Link);
export const UnlinkedIcon = outlineIcon(Unlink);
export const OpacityIcon = outlineIcon(Blend);
export const ZOrderIcon = outlineIcon(BringToFront);
export const AngleIcon = outlineIcon(RotateCw);
/**
 * A horizontal flip mirrors across a vertical line, hence the drawing with the vertical axis for X
 * and the horizontal one for Y.
 */
export const FlipXIcon = outlineIcon(CaretsToAxisDashedVertical);
export const FlipYIcon = outlineIcon(CaretsToAxisDashedHorizontal);
export const FlipZIcon = outlineIcon(Rotate3d);
export const SynchronizedIcon = outlineIcon(Wifi);
export const NotSynchronizedIcon = outlineIcon(WifiOff);
