import { darken, lighten } from './color';

/** A colour in its four uses: `contrast` is for texts on `main`. */
export interface ColorGroup {
  light: string;
  main: string;
  dark: string;
  contrast: string;
}

/** The group around one colour, for themes that have no shades of their own for it. */
export const colorGroup = (main: string, contrast: string): ColorGroup => ({
  light: lighten(main, 0.25),
  main,
  dark: darken(main, 0.15),
  contrast,
});

/** The colours that a theme chooses. `makePalette` gives each of them its places on the screen. */
export interface ThemeTones {
  primary: ColorGroup;
  accent: ColorGroup;
  success: ColorGroup;
  info: ColorGroup;
  warning: ColorGroup;
  error: ColorGroup;
  /** Backgrounds, from the window itself to what floats above everything. */
  surface: {
    window: string;
    canvas: string;
    stripe: string;
    panel: string;
    /** Cards on the canvas, in a theme whose panels have its colour. */
    card?: string;
    raised: string;
    overlay: string;
    selected: string;
  };
  line: { soft: string; strong: string };
  text: {
    main: string;
    soft: string;
    muted: string;
    placeholder: string;
    disabled: string;
    link: string;
    linkHover: string;
    error: string;
  };
  /** What counts as black and as white in this theme. */
  black: string;
  white: string;
  answer: { background: string; border: string };
  /** How the kinds of parameters are told apart in events. */
  instruction: { number: string; object: string; behavior: string; operator: string; variable: string };
  /** Turns the light checkerboard behind image previews into this theme's colours. */
  imagePreviewFilter: string;
}
