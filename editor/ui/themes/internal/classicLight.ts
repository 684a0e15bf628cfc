import { colorGroup, type ThemeTones } from './ThemeTones';

/** White paper, grey frames and a clear blue. */
export const classicLight: ThemeTones = {
  primary: colorGroup('#1f5fc4', '#ffffff'),
  accent: colorGroup('#1f5fc4', '#ffffff'),
  success: colorGroup('#1d7042', '#ffffff'),
  info: colorGroup('#33628a', '#ffffff'),
  warning: colorGroup('#8a5200', '#ffffff'),
  error: colorGroup('#b8322a', '#ffffff'),
  surface: {
    window: '#eceef1',
    canvas: '#ffffff',
    stripe: '#f7f8fa',
    panel: '#f4f5f7',
    raised: '#ffffff',
    overlay: '#ffffff',
    selected: '#d7e5fb',
  },
  line: { soft: '#d9dce1', strong: '#b3b8c1' },
  text: {
    main: '#1d2025',
    soft: '#353a42',
    muted: '#565c66',
    placeholder: '#626873',
    disabled: '#8c929d',
    link: '#1a56b5',
    linkHover: '#123c80',
    error: '#ab2c25',
  },
  black: '#1d2025',
  white: '#ffffff',
  answer: { background: '#e6effc', border: '#8fb3e8' },
  instruction: {
    number: '#7b5200',
    object: '#5b3fb0',
    behavior: '#3a5680',
    operator: '#9a2c70',
    variable: '#0f6480',
  },
  imagePreviewFilter: 'none',
};
