import type { Rectangle } from '@shell/api';

/** Room for the editor's title bar; there is none above the page on macOS. */
const titleBarHeight = 36;

/** The panel's place at the right edge of a window's page. */
export function getPanelBounds(
  page: { width: number; height: number },
  platform: NodeJS.Platform | string,
): Rectangle {
  const width = Math.round(Math.min(465, Math.max(Math.min(326, 0.49 * page.width), 0.31 * page.width)));
  const y = platform === 'darwin' ? 0 : titleBarHeight;
  return { x: Math.round(page.width) - width, y, width, height: Math.max(0, Math.round(page.height) - y) };
}

/** What a page says about a place in it: anything that isn't a number counts as 0. */
export function clipToPanel(box: unknown, panel: Rectangle): Rectangle {
  const values = (box ?? {}) as Record<string, unknown>;
  const read = (name: string, greatest: number): number => {
    const value = values[name];
    const number = typeof value === 'number' && !Number.isNaN(value) ? value : 0;
    return Math.round(Math.min(greatest, Math.max(0, number)));
  };
  const [x, y] = [read('x', panel.width), read('y', panel.height)];
  const [width, height] = [read('w', panel.width - x), read('h', panel.height - y)];
  return { x: panel.x + x, y: panel.y + y, width, height };
}
