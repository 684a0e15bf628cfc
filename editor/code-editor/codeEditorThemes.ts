/*
 * Lists the color themes that the code editor can use. Three entries only name a theme, while the
 * others go through darkTheme, which turns six colors into the data that has to be defined in the
 * editor before the theme is set.
 */
import type { editor } from 'monaco-editor/editor/editor.api';

export interface CodeEditorTheme {
  name: string;
  themeName: string;
  /** Absent for the themes that the editor knows by name. */
  themeData?: editor.IStandaloneThemeData;
}

type Tones = Record<'background' | 'text' | 'comment' | 'keyword' | 'string' | 'number', string>;

/**
 * The empty token is the fallback rule, for code that no other rule matches. Nord gives the rules
 * '' with #d8dee9, comment with #8a97b1 and so on, while its background #2e3440 only goes into
 * colors.
 */
const darkTheme = (
  name: string,
  themeName: string,
  { background, text, ...tokens }: Tones,
): CodeEditorTheme => ({
  name,
  themeName,
  themeData: {
    base: 'vs-dark',
    inherit: true,
    rules: Object.entries({ '': text, ...tokens }).map(([token, foreground]) => ({ token, foreground })),
    colors: { 'editor.background': background, 'editor.foreground': text },
  },
});

export const codeEditorThemes: CodeEditorTheme[] = [
  { name: 'Dark', themeName: 'vs-dark' },
  { name: 'Light', themeName: 'vs' },
  { name: 'High contrast', themeName: 'hc-black' },
  darkTheme('Nord', 'nord', {
    background: '#2e3440',
    text: '#d8dee9',
    comment: '#8a97b1',
    keyword: '#81a1c1',
    string: '#a3be8c',
    number: '#b48ead',
  }),
  darkTheme('One Dark', 'one-dark', {
    background: '#282c34',
    text: '#abb2bf',
    comment: '#8b929e',
    keyword: '#c678dd',
    string: '#98c379',
    number: '#d19a66',
  }),
  darkTheme('Solarized Dark', 'solarized-dark', {
    background: '#002b36',
    text: '#93a1a1',
    comment: '#7b9299',
    keyword: '#859900',
    string: '#2aa198',
    number: '#d33682',
  }),
];
