import { colorGroup, type ThemeTones } from './ThemeTones';

/** The night sea: navy backgrounds with a luminous aqua. */
export const deepBlue: ThemeTones = {
  primary: colorGroup('#5cd0e6', '#04161f'),
  accent: colorGroup('#5cd0e6', '#04161f'),
  success: colorGroup('#66d6a3', '#04170f'),
  info: colorGroup('#8fb3da', '#04161f'),
  warning: colorGroup('#f2bb66', '#1b1203'),
  error: colorGroup('#ff8f85', '#210907'),
  surface: {
    window: '#071126',
    canvas: '#0a1630',
    stripe: '#0d1a37',
    panel: '#0f1d3d',
    raised: '#172850',
    overlay: '#213463',
    selected: '#123f63',
  },
  line: { soft: '#1e3059', strong: '#3b5285' },
  text: {
    main: '#e3ebfa',
    soft: '#ccd8ee',
    muted: '#9db0d2',
    placeholder: '#8fa3c8',
    disabled: '#667aa3',
    link: '#7edcee',
    linkHover: '#b5ecf6',
    error: '#ffaaa2',
  },
  black: '#040a18',
  white: '#ffffff',
  answer: { background: '#0c2c4a', border: '#25678c' },
  instruction: {
    number: '#f0cb80',
    object: '#bfb0fa',
    behavior: '#a5bfe6',
    operator: '#f5a3d0',
    variable: '#74dcec',
  },
  imagePreviewFilter: 'invert(100%) sepia(40%) hue-rotate(185deg) brightness(42%) contrast(92%)',
};
