/** The font of texts for which none is chosen or loaded. */
export const defaultFontFamily = 'Arial';
