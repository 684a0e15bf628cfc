import { colorGroup, type ThemeTones } from './ThemeTones';

/** Soft slate with the bright syntax colours of code editors. */
export const oneDark: ThemeTones = {
  primary: colorGroup('#61afef', '#1b1f26'),
  accent: colorGroup('#61afef', '#1b1f26'),
  success: colorGroup('#98c379', '#1b1f26'),
  info: colorGroup('#8fb4cc', '#1b1f26'),
  warning: colorGroup('#e5c07b', '#1b1f26'),
  error: colorGroup('#ef8790', '#1b1f26'),
  surface: {
    window: '#21252b',
    canvas: '#282c34',
    stripe: '#2b3038',
    panel: '#2c313a',
    raised: '#353b45',
    overlay: '#3e4451',
    selected: '#2f4258',
  },
  line: { soft: '#3b414d', strong: '#565f70' },
  text: {
    main: '#dfe3ea',
    soft: '#c8ced9',
    muted: '#abb2bf',
    placeholder: '#a0a8b6',
    disabled: '#7b8494',
    link: '#7cbef5',
    linkHover: '#b0d8fa',
    error: '#f59ea5',
  },
  black: '#181a1f',
  white: '#ffffff',
  answer: { background: '#293c50', border: '#4b7ba5' },
  instruction: {
    number: '#e0b184',
    object: '#d59be8',
    behavior: '#a3bbd4',
    operator: '#f09aa2',
    variable: '#6fcad5',
  },
  imagePreviewFilter: 'invert(100%) brightness(50%) contrast(88%)',
};
