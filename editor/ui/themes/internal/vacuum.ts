import type { ThemeTones } from './ThemeTones';

const ink = '#0c0c0d';
const green = { light: '#a9d3a2', main: '#8cc084', dark: '#6fa067', contrast: ink };

/** Near-black with warm white texts and one quiet green. */
export const vacuum: ThemeTones = {
  primary: { light: '#f5f2ec', main: '#ece8df', dark: '#d9d4ca', contrast: ink },
  accent: green,
  success: green,
  info: { light: '#dcd8cf', main: '#c9c4ba', dark: '#b9b4aa', contrast: ink },
  warning: { light: '#e6b98a', main: '#d9a066', dark: '#c98a4a', contrast: ink },
  error: { light: '#e08a69', main: '#d4643c', dark: '#c0532d', contrast: ink },
  surface: {
    window: ink,
    canvas: ink,
    stripe: '#111113',
    panel: '#151517',
    raised: '#1e1e21',
    overlay: '#28282c',
    selected: '#1f2a1d',
  },
  line: { soft: '#2a2a2e', strong: '#3a3a3f' },
  text: {
    main: '#ece8df',
    soft: '#d9d4ca',
    muted: '#9c978d',
    placeholder: '#7d786f',
    disabled: '#6b675f',
    link: '#a9d3a2',
    linkHover: '#c4e2be',
    error: '#e08a69',
  },
  black: ink,
  white: '#ece8df',
  answer: { background: '#142012', border: '#3d6b35' },
  instruction: {
    number: '#d9c08a',
    object: '#b9a7e3',
    behavior: '#a7b3c9',
    operator: '#d99ac4',
    variable: '#8fc3d9',
  },
  imagePreviewFilter:
    'invert(100%) invert(19%) sepia(26%) saturate(365%) hue-rotate(168deg) brightness(55%) contrast(92%)',
};
