/** The mouse buttons as events name them, indexed by `MouseEvent.button`. */
export const mouseButtons = ['Left', 'Middle', 'Right', 'Back', 'Forward'] as const;
export type MouseButton = (typeof mouseButtons)[number];
