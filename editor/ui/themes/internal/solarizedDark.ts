import { colorGroup, type ThemeTones } from './ThemeTones';

/** Deep teal backgrounds with the sixteen balanced tones. */
export const solarizedDark: ThemeTones = {
  primary: colorGroup('#5cb3ec', '#002b36'),
  accent: colorGroup('#45b8ae', '#002b36'),
  success: colorGroup('#a3b828', '#002b36'),
  info: colorGroup('#93a1a1', '#002b36'),
  warning: colorGroup('#d9a72a', '#002b36'),
  error: colorGroup('#f2796d', '#002b36'),
  surface: {
    window: '#00242e',
    canvas: '#002b36',
    stripe: '#033039',
    panel: '#073642',
    raised: '#0b404e',
    overlay: '#124b5a',
    selected: '#0a444f',
  },
  line: { soft: '#124856', strong: '#3b626e' },
  text: {
    main: '#eee8d5',
    soft: '#d6d6c6',
    muted: '#a9b6b5',
    placeholder: '#a0aeae',
    disabled: '#6f8589',
    link: '#5cc8be',
    linkHover: '#93ddd6',
    error: '#ff9a8f',
  },
  black: '#001f27',
  white: '#fdf6e3',
  answer: { background: '#053f44', border: '#1f7c78' },
  instruction: {
    number: '#dcb035',
    object: '#a9adf0',
    behavior: '#9db8c4',
    operator: '#f08dbb',
    variable: '#63bdf2',
  },
  imagePreviewFilter: 'invert(100%) sepia(40%) hue-rotate(150deg) brightness(45%) contrast(90%)',
};
