export const initialContent = {
  initialValue: '',
  placeholder: 'Touch to start typing',
  fontResourceName: '',
  fontSize: 20,
  inputType: 'text',
  textColor: '0;0;0',
  fillColor: '255;255;255',
  fillOpacity: 255,
  borderColor: '0;0;0',
  borderOpacity: 255,
  borderWidth: 1,
  readOnly: false,
  disabled: false,
  spellCheck: false,
  paddingX: 2,
  paddingY: 1,
  textAlign: 'left',
  /** 0 for no limit. The editor stores it as a text. */
  maxLength: 0 as number | string,
};

export type TextInputContent = typeof initialContent;

/** For what older content lacks. */
export const fallbackContent: TextInputContent = { ...initialContent, placeholder: '', borderWidth: 0 };

export const defaultSize = { width: 300, height: 30 };

/** With their labels. */
export const inputTypes = [
  ['text', 'Text'],
  ['text area', 'Text area'],
  ['email', 'Email'],
  ['password', 'Password'],
  ['number', 'Number'],
  ['telephone number', 'Telephone number'],
  ['url', 'URL'],
  ['search', 'Search'],
] as const;

/** The paddings, as far as there is room for them inside the border. */
export const getPaddings = (
  { paddingX, paddingY, borderWidth }: TextInputContent,
  width: number,
  height: number,
) => ({
  x: Math.max(0, Math.min(paddingX, width / 2 - borderWidth)),
  y: Math.max(0, Math.min(paddingY, height / 2 - borderWidth)),
});
