import { colorGroup, type ThemeTones } from './ThemeTones';

/** Warm light greys like the ground of the moon, with dark ink and a deep green. */
export const moonDust: ThemeTones = {
  primary: colorGroup('#2f2c27', '#faf8f4'),
  accent: colorGroup('#3f6f3a', '#ffffff'),
  success: colorGroup('#3f6f3a', '#ffffff'),
  info: colorGroup('#5c564b', '#ffffff'),
  warning: colorGroup('#8a5315', '#ffffff'),
  error: colorGroup('#ad3d1c', '#ffffff'),
  surface: {
    window: '#e9e5dd',
    canvas: '#f4f1eb',
    stripe: '#efebe4',
    panel: '#f4f1eb',
    card: '#ebe6dc',
    raised: '#fbf9f6',
    overlay: '#ffffff',
    selected: '#d9e5d3',
  },
  line: { soft: '#d8d2c6', strong: '#b8b0a1' },
  text: {
    main: '#26231e',
    soft: '#3d3932',
    muted: '#5f594e',
    placeholder: '#68625a',
    disabled: '#8f887b',
    link: '#2f6429',
    linkHover: '#1e471a',
    error: '#a3381a',
  },
  black: '#26231e',
  white: '#ffffff',
  answer: { background: '#e3ecdd', border: '#8fb287' },
  instruction: {
    number: '#7a5200',
    object: '#5a3fa0',
    behavior: '#3b5a82',
    operator: '#94306f',
    variable: '#1d6480',
  },
  imagePreviewFilter: 'sepia(12%) brightness(98%)',
};
