import { colorGroup, type ThemeTones } from './ThemeTones';

/** Dusky violet with rose, gold and foam. */
export const rosePine: ThemeTones = {
  primary: colorGroup('#ebbcba', '#191724'),
  accent: colorGroup('#c4a7e7', '#191724'),
  success: colorGroup('#9ccfd8', '#191724'),
  info: colorGroup('#a9a5c4', '#191724'),
  warning: colorGroup('#f6c177', '#191724'),
  error: colorGroup('#f08aa6', '#191724'),
  surface: {
    window: '#191724',
    canvas: '#1d1b2a',
    stripe: '#1f1d2e',
    panel: '#211f30',
    raised: '#2a273f',
    overlay: '#37334f',
    selected: '#3a3357',
  },
  line: { soft: '#34314a', strong: '#524f67' },
  text: {
    main: '#e0def4',
    soft: '#cfcce6',
    muted: '#aaa6c3',
    placeholder: '#9d99b8',
    disabled: '#77738f',
    link: '#cdb4ec',
    linkHover: '#e2d3f5',
    error: '#f5a3ba',
  },
  black: '#12101b',
  white: '#f4f2fc',
  answer: { background: '#2b2743', border: '#6d5c94' },
  instruction: {
    number: '#f6c177',
    object: '#c4a7e7',
    behavior: '#a9bcd6',
    operator: '#ebbcba',
    variable: '#9ccfd8',
  },
  imagePreviewFilter: 'invert(100%) sepia(25%) hue-rotate(210deg) brightness(50%) contrast(90%)',
};
