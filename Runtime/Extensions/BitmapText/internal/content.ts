export const initialContent = {
  text: 'This text use the default bitmap font.\nUse a custom Bitmap Font to create your own texts.',
  opacity: 255,
  scale: 1,
  fontSize: 20,
  tint: '255;255;255',
  bitmapFontResourceName: '',
  textureAtlasResourceName: '',
  align: 'left',
  verticalTextAlignment: 'top',
};

export type BitmapTextContent = typeof initialContent;
