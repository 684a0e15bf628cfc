import type { PanelTheme } from '../../channels';

/** Shows the page in the editor's colours. */
export function showTheme(theme: PanelTheme | null): void {
  if (!theme) return;
  const { style } = document.documentElement;
  style.colorScheme = theme.colorScheme;
  for (const [name, value] of Object.entries(theme.properties)) style.setProperty(name, value);
}
