import { perScene, type RuntimeScene, toRadians } from '@runtime/engine';
import type { Graphics } from 'pixi.js';

export interface Crosshair {
  style: string;
  color: number;
  /** In degrees, like the field of view. */
  spread: number;
  fieldOfView: number;
}

const markerTime = 0.25;

export const getWeaponHud = perScene(() => ({
  /** Set in each frame by the weapon in hand. */
  crosshair: null as Crosshair | null,
  layer: '',
  markerColor: 0,
  markerLeft: 0,
}));

export function showHitMarker(scene: RuntimeScene, isKill: boolean, isWeakSpot: boolean): void {
  const markerColor = isKill ? 0xff3030 : isWeakSpot ? 0xffd820 : 0xffffff;
  Object.assign(getWeaponHud(scene), { markerColor, markerLeft: isKill ? 1.6 * markerTime : markerTime });
}

/** Around the origin of the graphics. */
export function drawHud(graphics: Graphics, scene: RuntimeScene): void {
  const { crosshair, markerColor, markerLeft } = getWeaponHud(scene);
  const height = scene.getGame().getResolutionHeight();
  const unit = height / 600;
  const traceArms = (firstAngle: number, from: number, to: number) => {
    for (const angle of [0, 90, 180, 270].map((quarter) => toRadians(firstAngle + quarter)))
      graphics
        .moveTo(from * Math.cos(angle), from * Math.sin(angle))
        .lineTo(to * Math.cos(angle), to * Math.sin(angle));
  };
  /** With a dark outline, to be seen on a bright sky too. */
  const stroke = (trace: () => void, color: number, alpha: number) => {
    trace();
    graphics.stroke({ color: 0, alpha: 0.45 * alpha, width: 4 * unit, cap: 'square' });
    trace();
    graphics.stroke({ color, alpha, width: 2 * unit });
  };

  graphics.clear();
  if (crosshair) {
    const { style, color, spread, fieldOfView } = crosshair;
    const gap =
      3 * unit +
      ((height / 2) * Math.tan(toRadians(Math.min(45, spread)))) / Math.tan(toRadians(fieldOfView / 2));
    if (style === 'Cross') stroke(() => traceArms(0, gap, gap + 8 * unit), color, 1);
    if (style === 'Circle') stroke(() => graphics.circle(0, 0, gap + 3 * unit), color, 1);
    if (style === 'Dot') stroke(() => graphics.circle(0, 0, unit), color, 1);
  }
  if (markerLeft > 0)
    stroke(() => traceArms(45, 9 * unit, 18 * unit), markerColor, Math.min(1, (2 * markerLeft) / markerTime));
}
