import { colorGroup, type ThemeTones } from './ThemeTones';

/** Slate blue frames with a light sky blue. */
export const blueDark: ThemeTones = {
  primary: colorGroup('#7cc4f8', '#0b1823'),
  accent: colorGroup('#7cc4f8', '#0b1823'),
  success: colorGroup('#74cf9e', '#08180f'),
  info: colorGroup('#9db9d6', '#0b1823'),
  warning: colorGroup('#f0b35f', '#1d1304'),
  error: colorGroup('#f58a80', '#200b08'),
  surface: {
    window: '#17212e',
    canvas: '#1c2836',
    stripe: '#1f2c3b',
    panel: '#223040',
    raised: '#2b3b4e',
    overlay: '#364a60',
    selected: '#25486a',
  },
  line: { soft: '#33455a', strong: '#4f6680' },
  text: {
    main: '#e5ecf4',
    soft: '#cfdae6',
    muted: '#a3b4c7',
    placeholder: '#95a7bb',
    disabled: '#71849a',
    link: '#97d1fb',
    linkHover: '#c3e4fd',
    error: '#ffa59c',
  },
  black: '#0e151e',
  white: '#ffffff',
  answer: { background: '#1b3348', border: '#3f7098' },
  instruction: {
    number: '#ecc67c',
    object: '#c3adf5',
    behavior: '#a9c1dc',
    operator: '#f0a2cc',
    variable: '#7fd6e4',
  },
  imagePreviewFilter: 'invert(100%) sepia(30%) hue-rotate(170deg) brightness(50%) contrast(90%)',
};
