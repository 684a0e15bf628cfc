import { colorGroup, type ThemeTones } from './ThemeTones';

/** Neutral greys with a clear blue: the look of most editors. */
export const classicDark: ThemeTones = {
  primary: colorGroup('#6ea8fe', '#10151d'),
  accent: colorGroup('#6ea8fe', '#10151d'),
  success: colorGroup('#6cc08b', '#0e1711'),
  info: colorGroup('#8fb8d8', '#10151d'),
  warning: colorGroup('#e0a95c', '#1a1206'),
  error: colorGroup('#ee7d72', '#1c0b09'),
  surface: {
    window: '#1b1c1f',
    canvas: '#212226',
    stripe: '#24262a',
    panel: '#26282c',
    raised: '#303237',
    overlay: '#3b3e44',
    selected: '#2b4468',
  },
  line: { soft: '#393c42', strong: '#565a63' },
  text: {
    main: '#e6e7ea',
    soft: '#d3d5da',
    muted: '#a9adb6',
    placeholder: '#9a9faa',
    disabled: '#757a85',
    link: '#8fbcff',
    linkHover: '#b9d5ff',
    error: '#f59a90',
  },
  black: '#121316',
  white: '#ffffff',
  answer: { background: '#1d2b3f', border: '#3f669d' },
  instruction: {
    number: '#e0c07a',
    object: '#c0a6f0',
    behavior: '#a9bdd8',
    operator: '#e79cc8',
    variable: '#7fcbe0',
  },
  imagePreviewFilter: 'invert(100%) brightness(45%) contrast(90%)',
};
