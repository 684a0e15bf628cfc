import { colorGroup, type ThemeTones } from './ThemeTones';

/** Polar nights, snow and frost. */
export const nord: ThemeTones = {
  primary: colorGroup('#88c0d0', '#2e3440'),
  accent: colorGroup('#88c0d0', '#2e3440'),
  success: colorGroup('#a3be8c', '#2e3440'),
  info: colorGroup('#9db7d3', '#2e3440'),
  warning: colorGroup('#ebcb8b', '#2e3440'),
  error: colorGroup('#e0868e', '#2e3440'),
  surface: {
    window: '#292e39',
    canvas: '#2e3440',
    stripe: '#323846',
    panel: '#343b49',
    raised: '#3b4252',
    overlay: '#434c5e',
    selected: '#35465a',
  },
  line: { soft: '#434c5e', strong: '#616e88' },
  text: {
    main: '#eceff4',
    soft: '#e5e9f0',
    muted: '#c0c9d8',
    placeholder: '#b3bccc',
    disabled: '#8a94a8',
    link: '#9fd0de',
    linkHover: '#c6e4ec',
    error: '#f0a4aa',
  },
  black: '#242933',
  white: '#eceff4',
  answer: { background: '#31434f', border: '#5e8a9c' },
  instruction: {
    number: '#ebcb8b',
    object: '#d0b0ca',
    behavior: '#b4c8de',
    operator: '#e5a7b4',
    variable: '#96cbd0',
  },
  imagePreviewFilter: 'invert(100%) sepia(20%) hue-rotate(180deg) brightness(55%) contrast(90%)',
};
