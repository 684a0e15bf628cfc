import type { LoadingScreenData, WatermarkData } from '@core/tables/savedFormat';

/** The name of the engine that the game was made with, in the style that its project chose. */
function makeWordmark(color: string, accent: string): HTMLElement {
  const mark = document.createElement('div');
  mark.style.cssText = `color:${color};font:600 clamp(18px,5vmin,44px)/1 system-ui,sans-serif;letter-spacing:-0.02em`;
  const initial = document.createElement('span');
  initial.textContent = 'V';
  initial.style.color = accent;
  mark.append(initial, 'arnoth');
  return mark;
}

export function makeLogo(data: LoadingScreenData): HTMLElement | null {
  if (!data.showVarnothLogo) return null;
  const style = data.varnothLogoStyle ?? 'light';
  const color = style.startsWith('dark') ? '#16161d' : '#ffffff';
  return makeWordmark(color, style.endsWith('colored') ? '#8b5cf6' : color);
}

const watermarkSeconds = 10;

/** Shows the engine's name in a corner for the first moments of the game. */
export function showWatermark(parent: HTMLElement, data: WatermarkData = {}): void {
  if (!data.showWatermark) return;
  const mark = makeWordmark('#ffffff', '#ffffff');
  const [vertical, horizontal = 'center'] = (data.placement ?? 'bottom-left').split('-');
  mark.style.cssText +=
    ';position:absolute;padding:1.5%;opacity:0.8;pointer-events:none;transform-origin:0 0;scale:0.6';
  mark.style.setProperty(vertical === 'top' ? 'top' : 'bottom', '0');
  if (horizontal === 'center') Object.assign(mark.style, { left: '0', right: '0', textAlign: 'center' });
  else mark.style.setProperty(horizontal === 'right' ? 'right' : 'left', '0');
  parent.append(mark);
  setTimeout(() => mark.remove(), watermarkSeconds * 1000);
}
