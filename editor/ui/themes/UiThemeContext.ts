import { createContext } from 'react';
import { defaultTheme } from './builtInThemes';
import type { VarnothTheme } from './internal/makeVarnothTheme';

export type { VarnothTheme };

/** The current theme: colours, fonts and sizes that components take from it. */
export const UiThemeContext = createContext<VarnothTheme>(defaultTheme.varnothTheme);
