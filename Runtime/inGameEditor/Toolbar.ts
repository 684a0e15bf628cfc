/*
 * Builds the floating bar with one button per gizmo mode and an extra button for keeping a size.
 * Clicks only call the callbacks, and the bar changes its highlight when show is called with the
 * new mode. Mode and theme are kept because show paints from both, so either can change without
 * the other being passed again.
 */
import type { InGameEditorSettings } from '../options';
import type { VisibleScreenArea } from './messages';

type Mode = 'translate' | 'rotate' | 'scale';

/** The icons of the buttons, in a 24 x 24 view box. */
const icons: Record<Mode, string> = {
  translate:
    'M12 3v18M3 12h18M12 3l-3 3M12 3l3 3M12 21l-3-3M12 21l3-3M3 12l3-3M3 12l3 3M21 12l-3-3M21 12l-3 3',
  rotate: 'M19 8A8 8 0 1 0 20 13M19 3v5h-5',
  scale: 'M4 14v6h6M20 10V4h-6M4 20L20 4',
};
const labels: Record<Mode, string> = { translate: 'Move', rotate: 'Turn', scale: 'Resize' };

/** Chooses the gizmo mode. It is in the part of the iframe that the editor leaves free. */
export class Toolbar {
  private readonly element = document.createElement('div');
  private readonly buttons = new Map<Mode, HTMLButtonElement>();
  private readonly keepSize = document.createElement('button');
  private mode: Mode = 'translate';
  private theme: InGameEditorSettings['theme'] | null = null;

  constructor(parent: HTMLElement, choose: (mode: Mode) => void, onKeepSize: () => void) {
    this.element.style.cssText =
      'position:absolute;transform:translateX(-50%);display:flex;gap:2px;padding:4px;border-radius:8px;z-index:1';
    for (const mode of Object.keys(icons) as Mode[]) {
      const button = document.createElement('button');
      button.title = labels[mode];
      button.setAttribute('aria-label', labels[mode]);
      button.style.cssText = 'display:flex;padding:5px;border:0;border-radius:6px;cursor:pointer';
      button.innerHTML = `<svg width="20" height="20" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="${icons[mode]}"/></svg>`;
      // The button does not mark itself as pressed. Whoever handles the choice calls show, which
      // also covers modes chosen in other ways.
      button.addEventListener('click', () => choose(mode));
      this.buttons.set(mode, button);
      this.element.append(button);
    }
    this.keepSize.textContent = 'Use this size for the object';
    this.keepSize.title = 'All instances without a size of their own get this one';
    // Below the others, which must not move when it appears.
    this.keepSize.style.cssText =
      'position:absolute;top:100%;left:50%;transform:translateX(-50%);margin-top:6px;padding:8px;border:0;border-radius:8px;background:inherit;box-shadow:inherit;color:inherit;font:13px system-ui;white-space:nowrap;cursor:pointer';
    this.keepSize.hidden = true;
    this.keepSize.addEventListener('click', onKeepSize);
    this.element.append(this.keepSize);
    // Until the editor has sent its theme.
    this.element.style.visibility = 'hidden';
    parent.append(this.element);
    // Until a visible area is given, the whole frame counts as visible, which centers the bar at
    // the top.
    this.place({ minX: 0, minY: 0, maxX: 1, maxY: 1 });
    this.show(this.mode);
  }

  /**
   * The area is in fractions of the frame. With minX 0.2 and maxX 0.6 the bar is centered at 40%,
   * and the 8 pixels keep it off the upper edge.
   */
  place({ minX, minY, maxX }: VisibleScreenArea): void {
    this.element.style.left = `${((minX + maxX) / 2) * 100}%`;
    this.element.style.top = `calc(${minY * 100}% + 8px)`;
  }
  /**
   * The mode is read when this is called, and show does not repeat the check. After a change of
   * mode it has to be called again, after show.
   */
  offerToKeepSize(isOffered: boolean): void {
    this.keepSize.hidden = !isOffered || this.mode !== 'scale';
  }
  setTheme(theme: InGameEditorSettings['theme']): void {
    this.theme = theme;
    // An empty value removes the inline style that hid the bar.
    this.element.style.visibility = '';
    this.show(this.mode);
  }
  show(mode: Mode): void {
    this.mode = mode;
    const { theme } = this;
    // The fallback colors apply while the theme is null, as in the call from the constructor.
    this.element.style.background = theme?.toolbarBackgroundColor ?? '#26262e';
    this.element.style.color = theme?.textColorPrimary ?? '#eee';
    this.element.style.boxShadow = `0 0 0 1px ${theme?.toolbarSeparatorColor ?? '#3a3a45'}`;
    for (const [name, button] of this.buttons) {
      const isChosen = name === mode;
      button.setAttribute('aria-pressed', String(isChosen));
      button.style.background = isChosen ? (theme?.iconButtonSelectedBackgroundColor ?? '#5b8cff') : 'none';
      button.style.color = isChosen ? (theme?.iconButtonSelectedColor ?? '#fff') : 'inherit';
    }
  }
}
