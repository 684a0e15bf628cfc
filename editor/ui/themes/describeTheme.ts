import { builtInThemes, defaultTheme } from './builtInThemes';
import { customProperties } from './internal/globalStyles';

/** A theme for pages that aren't part of the editor's. */
export function describeTheme(themeName: string) {
  const { styles, varnothTheme } = builtInThemes.get(themeName) ?? defaultTheme;
  return { colorScheme: varnothTheme.palette.type, properties: customProperties(styles) };
}
